import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import koffi from 'koffi'
import { afterAll, test as anywhere, beforeAll, beforeEach, expect } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import { buildPlayedMac, lacksUnix, removeFolder } from '#shared/lib/testing'
import { MacKeyWatch } from './index.ts'

const test = anywhere.skipIf(lacksUnix())

const [CONTROL, RIGHT_OPTION, C] = [59, 61, 8]

let folder: string
let library: ReturnType<typeof koffi.load>
let play: (key: number, goesDown: boolean) => void
let click: () => void
let typeByProgram: () => void
let clock: FakeClock
let watch: MacKeyWatch
const heard: string[] = []

beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'mac-held-'))
  library = koffi.load(buildPlayedMac(join(import.meta.dirname, 'testing/mac.c'), folder))
  play = library.func('void play_key(int key, bool goesDown)')
  click = library.func('void play_click()')
  typeByProgram = library.func('void play_text()')
})
afterAll(() => removeFolder(folder))
beforeEach(() => {
  clock = new FakeClock()
  watch = new MacKeyWatch(() => library, clock)
  watch.onInput({
    keyDown: (code) => heard.push(`+${code}`),
    keyUp: (code) => heard.push(`-${code}`),
    mouseDown: () => heard.push('click'),
  })
  heard.length = 0
})

test('held modifiers are told, and before anything else that was pressed with them', async () => {
  play(C, true)
  play(C, false)
  expect(watch.acquireGlobalInputHook('dictation')).toBe(true)
  play(CONTROL, true)
  await clock.pass(1000)
  typeByProgram()
  play(RIGHT_OPTION, true)
  await clock.pass(100)
  play(CONTROL, false)
  play(RIGHT_OPTION, false)
  await clock.pass(100)
  expect(heard.splice(0)).toEqual(['+29', '+3640', '-29', '-3640'])

  // All of it between two looks.
  play(CONTROL, true)
  play(C, true)
  click()
  play(C, false)
  await clock.pass(100)
  play(CONTROL, false)
  await clock.pass(100)
  expect(heard).toEqual(['+29', '+-1', 'click', '--1', '-29'])
})

test('it looks while somebody needs it, and says when it can not', async () => {
  for (const owner of ['dictation', 'shortcuts']) watch.acquireGlobalInputHook(owner)
  watch.releaseGlobalInputHook('dictation')
  click()
  await clock.pass(100)
  expect(heard).toEqual(['click'])
  // Also when it is ended by what it tells.
  const stop = watch.onInput({
    keyDown: () => undefined,
    keyUp: () => undefined,
    mouseDown: () => watch.releaseGlobalInputHook('shortcuts'),
  })
  for (let time = 0; time < 3; time++) {
    click()
    await clock.pass(100)
  }
  stop()
  expect(heard).toEqual(['click', 'click'])

  const missing = new MacKeyWatch(() => {
    throw new Error('No such library')
  }, clock)
  expect(missing.acquireGlobalInputHook('dictation')).toBe(false)
})
