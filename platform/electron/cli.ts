/** Runs an application's folder, as the desktop framework's own program does. */
import { readFileSync } from 'node:fs'
import { register } from 'node:module'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { app } from './app/app.ts'
import { startScreen } from './start/display.ts'

const [folder = '.'] = process.argv.slice(2).filter((argument) => !argument.startsWith('-'))
const root = resolve(folder)
const manifest = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')) as {
  name: string
  main: string
}

if (!process.env.DISPLAY) {
  const screen = await startScreen()
  console.log(`No screen here: the windows open on a screen of their own, ${screen.display}`)
  process.env.DISPLAY = screen.display
  process.env.DBUS_SESSION_BUS_ADDRESS = screen.bus
}
register('./hook.js', import.meta.url)
app.name = manifest.name
for (const argument of process.argv) {
  const match = /^--user-data-dir=(.*)$/.exec(argument)
  if (match?.[1]) app.setPath('userData', resolve(match[1]))
}
await import(pathToFileURL(join(root, manifest.main)).href)
await app.start()
