/** Format, lint and the order of the layers, as `npm test` checks them. */
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { root } from './lib/paths.mjs'
import { importsFromOtherRooms, importsUpwards } from './lib/rooms.mjs'

const biome = join(root, 'node_modules/@biomejs/biome/bin/biome')
const { status } = spawnSync(process.execPath, [biome, 'check', '--error-on-warnings'], {
  cwd: root,
  stdio: 'inherit',
})
const imports = importsFromOtherRooms()
for (const line of imports) console.error(`${line}: import another room by its "#…" name`)
const upwards = importsUpwards()
for (const line of upwards)
  console.error(`${line}: a room imports only those below it (scripts/lib/rooms.mjs has their order)`)
process.exitCode = status === 0 && imports.length + upwards.length === 0 ? 0 : 1
