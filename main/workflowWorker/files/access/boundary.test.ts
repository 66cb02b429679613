import { mkdirSync, readdirSync, readFileSync, statSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import fc from 'fast-check'
import { expect, it } from 'vitest'
import { lacksUnix, removeFolder } from '#shared/lib/testing'
import { homeForTests } from '../../testing/home.ts'
import { ToolCaller } from '../../testing/tool-caller.ts'
import { fileTools } from '../index.ts'

const home = homeForTests()
/** No file that the steps write within the folder has its text or its size, though one may have its name. */
const secret = 'SECRET'.padEnd(4321, '.')

/** Everything below a folder, with what the files hold. */
const snapshot = (folder: string): unknown =>
  readdirSync(folder)
    .sort()
    .map((name) => {
      const path = join(folder, name)
      return [name, statSync(path).isDirectory() ? snapshot(path) : readFileSync(path, 'utf8')]
    })

const parts = [
  '..',
  '.',
  '~',
  'job',
  'outside',
  'secret.txt',
  'a',
  'b.txt',
  'up',
  'out',
  'lost',
  'OUTSIDE',
  '*',
]
const path = fc.oneof(
  fc.array(fc.constantFrom(...parts), { minLength: 1, maxLength: 5 }).map((names) => names.join('/')),
  fc.array(fc.constantFrom(...parts), { maxLength: 3 }).map((names) => home.at(...names)),
)
const calls = fc.array(
  fc.record({ tool: fc.constantFrom(...fileTools), one: path, other: path, recursive: fc.boolean() }),
  { minLength: 1, maxLength: 12 },
)

it.skipIf(lacksUnix())(
  'neither reads nor changes anything outside a restricted folder, whatever it is asked',
  async () => {
    await fc.assert(
      fc.asyncProperty(calls, async (steps) => {
        removeFolder(home.path)
        mkdirSync(home.path)
        home.write('outside/secret.txt', secret)
        home.write('job/a/b.txt', 'text')
        symlinkSync('..', home.at('job/up'))
        symlinkSync('../../outside', home.at('job/a/out'))
        symlinkSync(home.at('outside/new.txt'), home.at('job/lost'))
        const before = snapshot(home.at('outside'))

        const folders = {
          workspaceFolderPath: home.at('job'),
          restrictToFolder: true,
          newFileFolderPath: null,
        }
        const caller = new ToolCaller({ folders }, { host: { 'open-path': () => undefined } })
        for (const { tool, one, other, recursive } of steps) {
          const args = {
            filePath: one,
            dirPath: one,
            path: one,
            source: one,
            directory: one,
            destination: other,
            content: 'new',
            find: 'SECRET',
            replace: 'new',
            pattern: 'SECRE',
            query: 'secret',
            recursive,
            overwrite: true,
          }
          const answer = JSON.stringify(await caller.call(tool, args))
          expect(answer).not.toMatch(/SECRET(?!")|4321 bytes|Edited/)
        }
        expect(snapshot(home.at('outside'))).toEqual(before)
        expect(readdirSync(home.path).sort()).toEqual(['job', 'outside'])
      }),
      { numRuns: 100 },
    )
  },
)
