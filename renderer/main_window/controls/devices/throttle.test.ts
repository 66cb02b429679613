import { expect, test, vi } from 'vitest'
import type { CommandThrottleRules, MacroEvent } from '#shared/devices'
import { SendTimes, shapeMacro } from './remote-commands.ts'
import { applyMacroJitter, enforceRequiredPauses } from './throttle.ts'

const press = (...keys: string[]): MacroEvent => ({ eventType: 'KeyPress', keys })
const pause = (holdTimeMilliseconds: number): MacroEvent => ({ eventType: 'Pause', holdTimeMilliseconds })
const action = (key: string) => ({ eventType: 'KeyPress' as const, key })
const shape = (events: MacroEvent[], rules: CommandThrottleRules) => {
  const warn = vi.fn()
  const macro = shapeMacro({ commands: ['go'], events }, rules, warn)
  return { events: macro?.events ?? null, warnings: warn.mock.calls.flat() }
}

test('a long macro is shortened, and the person learns it', () => {
  const steps = ['a', 'b', 'c', 'd', 'e'].map((key) => press(key))
  expect(shape(steps, { maximumMacroLength: 3 })).toEqual({
    events: steps.slice(0, 3),
    warnings: ['macroLength'],
  })
  expect(shape(steps.slice(0, 3), { maximumMacroLength: 3 }).warnings).toEqual([])
  expect(shape(steps, { maximumMacroLength: 0 }).events).toHaveLength(5)
})

test.each([
  ['in two steps', [press('a'), press('b')], true],
  ['in one step', [press('b', 'a')], true],
  ['only one of them', [press('a')], false],
])('actions that exclude each other, %s', (_, steps, isRefused) => {
  const rules = { incompatibleActionGroups: [{ actions: [] }, { actions: [action('a'), action('b')] }] }
  expect(shape(steps, rules)).toEqual(
    isRefused ? { events: null, warnings: ['incompatibleActions'] } : { events: steps, warnings: [] },
  )
})

const aThenB = (minimumPauseMilliseconds: number, bidirectional = false) => ({
  actionA: action('a'),
  actionB: action('b'),
  minimumPauseMilliseconds,
  bidirectional,
})
test.each([
  ['between the two', [press('a'), press('b')], [aThenB(100)], [press('a'), pause(100), press('b')]],
  ['not the other way round', [press('b'), press('a')], [aThenB(100)], [press('b'), press('a')]],
  ['both ways', [press('b'), press('a')], [aThenB(100, true)], [press('b'), pause(100), press('a')]],
  [
    'once, the longest',
    [press('a'), press('b')],
    [aThenB(100), aThenB(250)],
    [press('a'), pause(250), press('b')],
  ],
  [
    'not through a pause',
    [press('a'), pause(50), press('b')],
    [aThenB(100)],
    [press('a'), pause(50), press('b')],
  ],
  [
    'by making a pause longer',
    [pause(50), press('b')],
    [{ ...aThenB(100), actionA: { eventType: 'Pause' as const } }],
    [pause(100), press('b')],
  ],
])('a required pause comes %s', (_, steps, rules, expected) => {
  expect(enforceRequiredPauses(steps, rules)).toEqual(expected)
})

test('times vary within the bounds of their kind, or of their own rule', () => {
  const held = { ...press('a'), holdTimeMilliseconds: 100 }
  const rules: CommandThrottleRules = {
    pauseTimeJitterMinMilliseconds: -20,
    pauseTimeJitterMaxMilliseconds: 20,
    holdTimeJitterMinMilliseconds: 5,
    holdTimeJitterMaxMilliseconds: 5,
    macroStepRules: [
      { ...action('b'), holdTimeJitterMinMilliseconds: -500, holdTimeJitterMaxMilliseconds: 1 },
      { ...action('c'), holdTimeJitterMinMilliseconds: 900 },
    ],
  }
  const steps = [pause(100), held, { ...held, keys: ['b'] }, { ...held, keys: ['c'] }, press('a')]
  const times = (random: number) =>
    applyMacroJitter(steps, rules, () => random).map((step) => step.holdTimeMilliseconds)
  expect(times(0)).toEqual([80, 105, 0, 105, undefined])
  expect(times(0.999)).toEqual([120, 105, 101, 105, undefined])
  expect(
    applyMacroJitter([pause(100)], { holdTimeJitterMinMilliseconds: 9, holdTimeJitterMaxMilliseconds: 9 }),
  ).toEqual([pause(100)])
})

test('a device gets so many commands in a second and in a minute, each device for itself', () => {
  let now = 0
  const times = new SendTimes(() => now)
  const rules = { maximumCommandsPerSecond: 2, maximumCommandsPerMinute: 3 }
  const sendAt = (time: number, id = 'tv') => {
    now = time
    return times.note(id, rules)
  }
  expect([0, 500, 999, 1000, 1001, 59_999, 60_000].map((time) => sendAt(time))).toEqual([
    true,
    true,
    false,
    true,
    false,
    false,
    true,
  ])
  expect(sendAt(1001, 'lamp')).toBe(true)
  expect(times.note('lamp', {})).toBe(true)
})

test('whoever sets the computer’s clock back can go on giving commands', () => {
  vi.useFakeTimers({ now: 3_600_000 })
  const times = new SendTimes()
  const rules = { maximumCommandsPerMinute: 1 }
  expect(times.note('tv', rules)).toBe(true)
  vi.setSystemTime(0)
  expect(times.note('tv', rules)).toBe(false)
  vi.advanceTimersByTime(60_000)
  expect(times.note('tv', rules)).toBe(true)
})
