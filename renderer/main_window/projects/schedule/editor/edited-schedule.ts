import {
  computeNextRunAt,
  intervalOf,
  type ScheduleFrequency,
  type ScheduleSpec,
  type TimeOfDay,
} from '#shared/schedule'

const MINUTE_MS = 60_000
const LEAD_MS = 5 * MINUTE_MS
const DAY_MS = 24 * 60 * MINUTE_MS

/** The entries of people in the schedule's form, also for the kind of schedule that isn't chosen now. */
export interface EditedSchedule {
  readonly kind: ScheduleSpec['kind']
  /** Null while it isn't complete. */
  readonly runAt: Date | null
  readonly startAt: Date | null
  /** The start counts as a whole day. That of a stored series stays as it is until somebody changes the series. */
  readonly isStartDay: boolean
  readonly frequency: ScheduleFrequency
  readonly interval: number
  readonly days: readonly number[]
  readonly dayOfMonth: number
  /** "16:00". */
  readonly time: string
  readonly hasEnd: boolean
  readonly endDate: Date | null
}

/** People who want something done each day seldom mean the minute in which they say so. */
const PROPOSED_TIME = '09:00'

/** Proposes the next whole minute that is at least five minutes ahead. */
export const defaultScheduleSpec = (now: number): ScheduleSpec => ({
  kind: 'once',
  runAt: Math.ceil((now + LEAD_MS) / MINUTE_MS) * MINUTE_MS,
})

const defaultMoment = (now: number): Date => {
  const schedule = defaultScheduleSpec(now)
  return new Date(schedule.kind === 'once' ? schedule.runAt : now)
}

const two = (number: number) => String(number).padStart(2, '0')
const timeTextOf = ({ hour, minute }: TimeOfDay) => `${two(hour)}:${two(minute)}`

export const editedScheduleOf = (schedule: ScheduleSpec, now: number): EditedSchedule => {
  const series = schedule.kind === 'recurring' ? schedule : null
  const start = new Date(series?.startAt ?? now)
  const { frequency = 'daily', daysOfWeek, dayOfMonth, timeOfDay } = series?.recurrence ?? {}
  return {
    kind: schedule.kind,
    runAt: schedule.kind === 'once' ? new Date(schedule.runAt) : defaultMoment(now),
    startAt: series ? start : defaultMoment(now),
    isStartDay: !series,
    frequency,
    interval: intervalOf(series?.recurrence ?? {}),
    days: daysOfWeek?.length ? daysOfWeek : [start.getDay()],
    dayOfMonth: dayOfMonth ?? start.getDate(),
    time: series
      ? timeTextOf(timeOfDay ?? { hour: start.getHours(), minute: start.getMinutes() })
      : PROPOSED_TIME,
    hasEnd: series?.endAt !== undefined,
    endDate: new Date(series?.endAt ?? now + 30 * DAY_MS),
  }
}

/** Such a series runs at a time of its own, so that its start is a day. All others count from a moment. */
export const hasTimeOfDay = (frequency: ScheduleFrequency): boolean =>
  frequency !== 'minutely' && frequency !== 'hourly'

const startOfDay = (moment: number): number => new Date(moment).setHours(0, 0, 0, 0)
const endOfDay = (date: Date): number => new Date(date).setHours(23, 59, 59, 999)

export const scheduleOf = (edited: EditedSchedule, now: number): ScheduleSpec => {
  const { kind, runAt, startAt, isStartDay, frequency, days, dayOfMonth, time, hasEnd, endDate } = edited
  const momentOf = (date: Date | null) => (date ?? defaultMoment(now)).getTime()
  if (kind === 'once') return { kind, runAt: momentOf(runAt) }
  const [hour = 0, minute = 0] = time.split(':').map((part) => Number(part) || 0)
  const hasTime = hasTimeOfDay(frequency)
  const start = momentOf(startAt)
  return {
    kind,
    startAt: hasTime && isStartDay ? startOfDay(start) : start,
    ...(hasEnd && endDate && { endAt: endOfDay(endDate) }),
    recurrence: {
      frequency,
      interval: intervalOf(edited),
      ...(hasTime && { timeOfDay: { hour, minute } }),
      ...(frequency === 'weekly' && days.length > 0 && { daysOfWeek: [...days].sort() }),
      ...(frequency === 'monthly' && { dayOfMonth }),
    },
  }
}

/** Whether the schedule has a run left. The minute of now still counts: people who choose it mean "at once". */
export const hasRunsLeft = (schedule: ScheduleSpec, now: number): boolean =>
  (computeNextRunAt(schedule, now) ?? 0) > now - MINUTE_MS
