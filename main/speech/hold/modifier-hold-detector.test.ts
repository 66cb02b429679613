import { beforeEach, expect, test } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import type { ModifierKey } from '#shared/settings'
import { ModifierHoldDetector } from './modifier-hold-detector.ts'

const codes = { meta: 3675, alt: 56, rightAlt: 3640, ctrl: 29, rightCtrl: 3613, shift: 42, tab: 15, p: 25 }
type Key = keyof typeof codes

let clock: FakeClock
let detector: ModifierHoldDetector
let told: string[]

const detect = (keys: ModifierKey[], holdMs = 1500) => {
  told = []
  detector = new ModifierHoldDetector(
    { keys, holdMs },
    {
      onArm: () => told.push('arm'),
      onDisarm: () => told.push('disarm'),
      onActivate: () => told.push('activate'),
      onRelease: ({ interrupted }) => told.push(interrupted ? 'interrupted' : 'release'),
    },
    clock,
  )
}
/** "+alt" presses a key, "-alt" lets it go, a number passes so many milliseconds. */
const go = async (...steps: (number | `${'+' | '-'}${Key}` | 'click' | 'shortcut')[]) => {
  for (const step of steps)
    if (typeof step === 'number') await clock.pass(step)
    else if (step === 'click') detector.mouseDown()
    else if (step === 'shortcut') detector.shortcutTriggered()
    else if (step.startsWith('+')) detector.keyDown(codes[step.slice(1) as Key])
    else detector.keyUp(codes[step.slice(1) as Key])
  return told.splice(0)
}

beforeEach(() => {
  clock = new FakeClock()
  detect(['alt'])
})

test('it arms early, and dictates from the hold time to the release', async () => {
  expect(await go('+alt', 299)).toEqual([])
  expect(await go(1, 1199)).toEqual(['arm'])
  expect(await go(1)).toEqual(['activate'])
  expect(await go(20_000)).toEqual([])
  expect(detector.hasModifiersDown).toBe(true)
  expect(await go('-alt')).toEqual(['release'])
  expect(detector.hasModifiersDown).toBe(false)
  detect(['alt'], 500)
  expect(await go('+alt', 249, 1, 250)).toEqual(['arm', 'activate'])
})

test.each<[string, ModifierKey[], Parameters<typeof go>, string[]]>([
  ['another key', ['alt'], ['+alt', 400, '+tab', 2000, '-tab', 2000], ['arm', 'disarm']],
  ['a key before', ['alt'], ['+p', '+alt', 2000], []],
  ['a click', ['alt'], ['+alt', 'click', 2000], []],
  ['a shortcut, whose key never goes up', ['alt'], ['+alt', '+p', 'shortcut', 2000], []],
  ['an early release', ['alt'], ['+alt', 400, '-alt', 2000], ['arm', 'disarm']],
  ['one key up of two that mean the same', ['alt'], ['+alt', '+rightAlt', '-alt', 2000], []],
  ['a key too few', ['ctrl', 'alt'], ['+ctrl', 2000], []],
  ['a key too many', ['ctrl'], ['+ctrl', '+shift', 2000], []],
])('%s is no dictation, but the next hold may be one', async (_name, keys, steps, expected) => {
  detect(keys)
  expect(await go(...steps)).toEqual(expected)
  await go('-tab', '-p', '-alt', '-rightAlt', '-ctrl', '-shift')
  expect(await go(...keys.map((key) => `+${key}` as const), 1500)).toEqual(['arm', 'activate'])
})

test('the last key of several starts it, and the first that goes up ends it for good', async () => {
  detect(['ctrl', 'alt'])
  expect(await go('+ctrl', 2000, '+alt', 1500)).toEqual(['arm', 'activate'])
  expect(await go('-ctrl', '+ctrl', 2000)).toEqual(['release'])
  expect(await go('-ctrl', '-alt', '+ctrl', '+alt', 1500)).toEqual(['arm', 'activate'])
  detect(['ctrl'])
  expect(await go('+ctrl', '+rightCtrl', 1500), 'left and right are one').toEqual(['arm', 'activate'])
})

test('a key that repeats changes nothing', async () => {
  expect(await go('+alt', 700, '+alt', 700, '+alt', 100)).toEqual(['arm', 'activate'])
  expect(await go(3000, '+alt', 100, '-alt')).toEqual(['release'])
})

test.each(['+shift', 'click', 'shortcut'] as const)(
  '%s interrupts a dictation without ending it',
  async (step) => {
    await go('+alt', 1500)
    expect(await go(step, 100)).toEqual([])
    expect(await go('-shift', '-alt')).toEqual(['interrupted'])
    expect(await go('+alt', 1500, '-alt')).toEqual(['arm', 'activate', 'release'])
  },
)

test('a key whose release nobody told is down no longer', async () => {
  await go('+p', 10_001)
  expect(await go('+alt', 1500, '-alt')).toEqual(['arm', 'activate', 'release'])
  await go('+alt', '+p', 2000)
  expect(await go('+p', 100, '-p', '-alt', '+alt', 1500)).toEqual(['arm', 'activate'])
})

test('another choice of keys ends what goes on, and a reset forgets it', async () => {
  await go('+alt', 400)
  detector.setConfig({ keys: ['shift'], holdMs: 500 })
  expect(await go()).toEqual(['disarm'])
  expect(await go('-alt', '+shift', 500)).toEqual(['arm', 'activate'])
  detector.setConfig({ keys: ['alt'], holdMs: 500 })
  expect(await go()).toEqual(['release'])
  await go('-shift', '+alt', 500)
  detector.reset()
  expect(await go('-alt'), 'without a release').toEqual([])
})
