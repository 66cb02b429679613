import { execFileSync } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build } from 'vite'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import type { firstRuns, Series } from './testing/first-runs.ts'

const folder = mkdtempSync(join(tmpdir(), 'norvanta-zones-'))
const program = join(folder, 'first-runs.mjs')
beforeAll(async () => {
  await build({
    configFile: false,
    logLevel: 'error',
    build: {
      ssr: join(import.meta.dirname, 'testing/first-runs.ts'),
      outDir: folder,
      rollupOptions: { output: { entryFileNames: 'first-runs.mjs' } },
    },
  })
})
afterAll(() => removeFolder(folder))

/** A program knows one time zone, that of its start. */
const inZone = (TZ: string, series: Series, count: number): ReturnType<typeof firstRuns> => {
  const script = `import { firstRuns } from ${JSON.stringify(pathToFileURL(program))}
    console.log(JSON.stringify(firstRuns(${JSON.stringify(series)}, ${count})))`
  const options = { env: { ...process.env, TZ }, encoding: 'utf8' } as const
  return JSON.parse(execFileSync(process.execPath, ['--input-type=module', '-e', script], options))
}

const day = (frequency: string, more: object = {}) => ({ frequency, ...more })

describe.each(['Europe/Berlin', 'America/New_York', 'Australia/Lord_Howe'])('in %s', (zone) => {
  test.each<[string, Series, readonly string[]]>([
    [
      'every second day, earlier than its start',
      { start: '2024-01-01T15:00', recurrence: day('daily', { interval: 2, timeOfDay: '09:00' }) },
      ['2024-01-03 09:00', '2024-01-05 09:00'],
    ],
    [
      'on two days of every second week, counted from the start',
      { start: '2024-01-01T09:00', recurrence: day('weekly', { interval: 2, daysOfWeek: [0, 1] }) },
      ['2024-01-01 09:00', '2024-01-07 09:00', '2024-01-15 09:00', '2024-01-21 09:00', '2024-01-29 09:00'],
    ],
    [
      'on the weekday of the start',
      { start: '2026-12-31T23:30', recurrence: day('weekly', { daysOfWeek: [] }) },
      ['2026-12-31 23:30', '2027-01-07 23:30'],
    ],
    [
      'on the last day of months that are too short',
      { start: '2024-01-31T08:00', recurrence: day('monthly') },
      ['2024-01-31 08:00', '2024-02-29 08:00', '2024-03-31 08:00', '2024-04-30 08:00'],
    ],
    [
      'on a day of the month that has passed at the start',
      { start: '2024-01-20T08:00', recurrence: day('monthly', { interval: 2, dayOfMonth: 15 }) },
      ['2024-03-15 08:00', '2024-05-15 08:00'],
    ],
    [
      'each night, also into the new year',
      { start: '2026-12-30T23:59', recurrence: day('daily') },
      ['2026-12-30 23:59', '2026-12-31 23:59', '2027-01-01 23:59'],
    ],
  ])('it runs %s', (_name, series, runs) => {
    expect(inZone(zone, series, runs.length).runs).toEqual(runs)
  })
})

test.each([
  ['Europe/Berlin', '2026-03-28', '02:30', '03:30'],
  ['America/New_York', '2026-03-07', '02:30', '03:30'],
  // By half an hour.
  ['Australia/Lord_Howe', '2026-10-03', '02:15', '02:45'],
])(
  'in %s a time that a change of the clocks leaves out comes later that day',
  (zone, before, time, instead) => {
    const { runs } = inZone(zone, { start: `${before}T${time}`, recurrence: day('daily') }, 3)
    expect(runs.map((run) => run.slice(11))).toEqual([time, instead, time])
  },
)

test.each([
  ['Europe/Berlin', '2026-10-24', '02:30', 60],
  ['America/New_York', '2026-10-31', '01:30', 60],
  ['Australia/Lord_Howe', '2026-04-04', '01:45', 30],
])('in %s a time that comes twice that day counts once, and first', (zone, before, time, gained) => {
  const { runs, gaps } = inZone(zone, { start: `${before}T${time}`, recurrence: day('daily') }, 3)
  expect(runs.map((run) => run.slice(11))).toEqual([time, time, time])
  expect(gaps).toEqual([24 * 60, 24 * 60 + gained])
})

test('hours go on as if no clock had changed', () => {
  const series = { start: '2026-03-29T00:00', recurrence: day('hourly') }
  expect(inZone('Europe/Berlin', series, 4).runs.map((run) => run.slice(11))).toEqual([
    '00:00',
    '01:00',
    '03:00',
    '04:00',
  ])
})
