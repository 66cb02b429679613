import type { RecurringSchedule, ScheduleSpec, TimeOfDay } from './records.ts'

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS
const DAY_MS = 24 * HOUR_MS
/** No date lies later. */
const END_OF_TIME = 8.64e15

/** Dates and times of day are those of this computer's time zone. */
interface LocalDate {
  readonly year: number
  /** From 0. */
  readonly month: number
  readonly day: number
}

const localDateOf = (time: number): LocalDate => {
  const date = new Date(time)
  return { year: date.getFullYear(), month: date.getMonth(), day: date.getDate() }
}

/** Counts dates, of which one may last 23 or 25 hours. */
const dayNumberOf = (time: number): number => {
  const { year, month, day } = localDateOf(time)
  return Date.UTC(year, month, day) / DAY_MS
}

/** A time that a change of the clocks leaves out comes as much later; of one that comes twice the first counts. */
const momentOf = ({ year, month, day }: LocalDate, { hour, minute }: TimeOfDay): number =>
  new Date(year, month, day, hour, minute).getTime()

const timeOfDayOf = ({ startAt, recurrence }: RecurringSchedule): TimeOfDay => {
  const start = new Date(startAt)
  return recurrence.timeOfDay ?? { hour: start.getHours(), minute: start.getMinutes() }
}

/** The units of time after which a series repeats itself. */
export const intervalOf = ({ interval }: { readonly interval?: number }): number =>
  Math.max(1, Math.trunc(interval ?? 1)) || 1

/** Possible runs in their order, from a little before the given moment on. Too far away they are no numbers any more. */
type Candidates = (schedule: RecurringSchedule, after: number) => Iterable<number>

const inSteps = (unitMs: number): Candidates =>
  function* ({ startAt, recurrence }, after) {
    const step = intervalOf(recurrence) * unitMs
    const first = Math.max(0, Math.floor((after - startAt) / step))
    for (let index = first; index < first + 4; index++) yield startAt + index * step
  }

const daily: Candidates = function* (schedule, after) {
  const { startAt, recurrence } = schedule
  const interval = intervalOf(recurrence)
  const start = localDateOf(startAt)
  const days = dayNumberOf(after) - dayNumberOf(startAt)
  const first = Math.max(0, Math.floor(days / interval) - 1)
  for (let index = first; index < first + 6; index++)
    yield momentOf({ ...start, day: start.day + index * interval }, timeOfDayOf(schedule))
}

/** Weeks begin with the weekday of the start. */
const weekly: Candidates = function* (schedule, after) {
  const { startAt, recurrence } = schedule
  const interval = intervalOf(recurrence)
  const start = localDateOf(startAt)
  const weekdayOfStart = new Date(startAt).getDay()
  const days = recurrence.daysOfWeek?.length ? recurrence.daysOfWeek : [weekdayOfStart]
  const firstDay = Math.max(0, dayNumberOf(after) - 1 - dayNumberOf(startAt))
  const firstWeek = Math.floor(firstDay / 7 / interval) * interval
  for (let index = 0; index < 3; index++)
    for (let weekday = 0; weekday < 7; weekday++) {
      const day = (firstWeek + index * interval) * 7 + weekday
      if (day >= firstDay && days.includes((weekdayOfStart + day) % 7))
        yield momentOf({ ...start, day: start.day + day }, timeOfDayOf(schedule))
    }
}

const monthly: Candidates = function* (schedule, after) {
  const { startAt, recurrence } = schedule
  const interval = intervalOf(recurrence)
  const start = localDateOf(startAt)
  const { year, month } = localDateOf(after)
  const months = (year - start.year) * 12 + month - start.month
  const first = Math.max(0, Math.floor(months / interval) - 1)
  for (let index = first; index < first + 8; index++) {
    const target = start.month + index * interval
    const daysInMonth = new Date(start.year, target + 1, 0).getDate()
    const day = Math.min(recurrence.dayOfMonth ?? start.day, daysInMonth)
    yield momentOf({ year: start.year, month: target, day }, timeOfDayOf(schedule))
  }
}

const candidatesOf: Readonly<Record<string, Candidates>> = {
  minutely: inSteps(MINUTE_MS),
  hourly: inSteps(HOUR_MS),
  daily,
  weekly,
  monthly,
}

/** Finds the first run after a moment, or also at that moment; null when there is none any more. */
export const nextOccurrence = (schedule: ScheduleSpec, after: number, isInclusive = false): number | null => {
  const qualifies = (time: number) => (isInclusive ? time >= after : time > after)
  if (schedule.kind === 'once') return qualifies(schedule.runAt) ? schedule.runAt : null
  const { startAt, endAt = END_OF_TIME, recurrence } = schedule
  for (const time of candidatesOf[recurrence.frequency]?.(schedule, after) ?? [])
    if (time >= startAt && qualifies(time)) return time <= endAt ? time : null
  return null
}

/** The run that comes next for a schedule that begins to count now. A single one stays, also when it has passed. */
export const computeNextRunAt = (schedule: ScheduleSpec, now: number): number | null =>
  schedule.kind === 'once' ? schedule.runAt : nextOccurrence(schedule, now, true)

/** What follows a run, however late that began. */
export const nextRunAfterFire = (schedule: ScheduleSpec, scheduledFor: number): number | null =>
  schedule.kind === 'once' ? null : nextOccurrence(schedule, scheduledFor)
