import { nextOccurrence, nextRunAfterFire } from '../times.ts'

/** A series that starts at a time such as "2026-12-31T23:30", on the clock of whichever zone this runs in. */
export interface Series {
  readonly start: string
  readonly end?: string
  readonly recurrence: {
    readonly frequency: string
    readonly interval?: number
    readonly timeOfDay?: string
    readonly daysOfWeek?: readonly number[]
    readonly dayOfMonth?: number
  }
}

const two = (number: number) => String(number).padStart(2, '0')
const clock = (time: number) => {
  const date = new Date(time)
  const day = `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
  return `${day} ${two(date.getHours())}:${two(date.getMinutes())}`
}

/** Tells when a series runs first, as the clock shows it, and how many minutes lie between each run and the next. */
export const firstRuns = ({ start, end, recurrence }: Series, count: number) => {
  const startAt = new Date(start).getTime()
  const [hour = 0, minute = 0] = recurrence.timeOfDay?.split(':').map(Number) ?? []
  const schedule = {
    kind: 'recurring',
    startAt,
    ...(end && { endAt: new Date(end).getTime() }),
    recurrence: { interval: 1, ...recurrence, timeOfDay: recurrence.timeOfDay && { hour, minute } },
  } as Parameters<typeof nextOccurrence>[0]
  const times: number[] = []
  let next = nextOccurrence(schedule, startAt, true)
  while (next !== null && times.length < count) {
    times.push(next)
    next = nextRunAfterFire(schedule, next)
  }
  return {
    runs: times.map(clock),
    gaps: times.slice(1).map((time, index) => (time - (times[index] ?? 0)) / 60_000),
  }
}
