import fc from 'fast-check'
import { describe, expect, test } from 'vitest'
import {
  computeNextRunAt,
  findScheduleOverlap,
  nextOccurrence,
  nextRunAfterFire,
  type RecurringSchedule,
} from './index.ts'

const MINUTE = 60_000
const at = (text: string) => new Date(text).getTime()
const series = (start: string, recurrence: object, endAt?: number) =>
  ({
    kind: 'recurring',
    startAt: at(start),
    ...(endAt && { endAt }),
    recurrence: { interval: 1, ...recurrence },
  }) as RecurringSchedule

test.each([
  [undefined, 1],
  [0, 1],
  [-3, 1],
  [Number.NaN, 1],
  [2.7, 2],
])('an interval of %s counts as %i', (interval, counted) => {
  const schedule = series('2024-01-01T09:00', { frequency: 'minutely', interval })
  expect(nextOccurrence(schedule, schedule.startAt)).toBe(schedule.startAt + counted * MINUTE)
})

test('a series runs at its end, and never after', () => {
  const end = at('2024-01-02T09:00')
  const schedule = series('2024-01-01T09:00', { frequency: 'daily' }, end)
  expect(nextRunAfterFire(schedule, schedule.startAt)).toBe(end)
  expect(nextRunAfterFire(schedule, end)).toBeNull()
})

test('a single run stays until it has run, also when its time has passed', () => {
  const schedule = { kind: 'once', runAt: 1000 } as const
  expect([
    computeNextRunAt(schedule, 5000),
    nextOccurrence(schedule, 5000),
    nextOccurrence(schedule, 1000, true),
    nextRunAfterFire(schedule, 1000),
  ]).toEqual([1000, null, 1000, null])
})

test('whatever stands in a schedule, the answer comes at once, and no run is skipped', () => {
  const schedules = fc.record({
    kind: fc.constant('recurring' as const),
    startAt: fc.integer({ min: at('2020-01-01'), max: at('2030-01-01') }),
    recurrence: fc.record({
      frequency: fc.constantFrom('minutely', 'hourly', 'daily', 'weekly', 'monthly', 'yearly'),
      interval: fc.oneof(fc.integer({ min: -5, max: 400 }), fc.double()),
      daysOfWeek: fc.array(fc.integer({ min: 0, max: 8 }), { maxLength: 4 }),
      dayOfMonth: fc.integer({ min: 1, max: 31 }),
    }),
  })
  const moments = fc.integer({ min: at('2019-01-01'), max: at('2040-01-01') })
  fc.assert(
    fc.property(schedules, moments, fc.double({ min: 0, max: 1, noNaN: true }), (spec, after, part) => {
      const schedule = spec as RecurringSchedule
      const next = nextOccurrence(schedule, after)
      if (next === null) return
      expect(next).toBeGreaterThan(after)
      expect(next).toBeGreaterThanOrEqual(schedule.startAt)
      expect(nextOccurrence(schedule, next, true)).toBe(next)
      // Asked at any moment before, it is the next all the same.
      expect(nextOccurrence(schedule, after + Math.floor((next - after - 1) * part))).toBe(next)
    }),
    { numRuns: 1000 },
  )
})

describe('a schedule gets in the way of another task', () => {
  const now = at('2026-12-31T12:00')
  const daily = (name: string, start: string, enabled = true) => ({
    id: name,
    name,
    enabled,
    schedule: series(start, { frequency: 'daily' }),
  })
  const once = { kind: 'once', runAt: at('2027-01-02T09:00') } as const

  test.each([
    ['five minutes apart', [daily('a', '2026-12-01T09:05')], 'a'],
    ['the first of several', [daily('b', '2026-12-01T08:56'), daily('c', '2026-12-01T09:00')], 'b'],
    ['not further apart', [daily('a', '2026-12-01T09:06')], undefined],
    ['not while the other is paused', [daily('a', '2026-12-01T09:00', false)], undefined],
  ])('%s', (_name, tasks, taskId) => {
    const found = taskId && { taskId, taskName: taskId, at: once.runAt }
    expect(findScheduleOverlap(once, tasks, now)).toEqual(found ?? null)
  })

  test.each([
    ['one of now', now, true],
    ['none that is more than sixty days away', now + 61 * 24 * 60 * MINUTE, false],
  ])('%s', (_name, runAt, isFound) => {
    const schedule = { kind: 'once', runAt } as const
    const task = { id: 'a', name: 'a', enabled: true, schedule }
    expect(findScheduleOverlap(schedule, [task], now) !== null).toBe(isFound)
  })
})
