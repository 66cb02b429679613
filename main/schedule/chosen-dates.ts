import type { RecurringSchedule, ScheduledTask } from '#shared/schedule'

type Dates = Pick<RecurringSchedule, 'startAt' | 'endAt'>

const MINUTE_MS = 60_000

const each = ({ startAt, endAt }: Dates, change: (time: number) => number): Dates => ({
  startAt: change(startAt),
  ...(endAt !== undefined && { endAt: change(endAt) }),
})

/** The moment at which the clocks of UTC show what those here show at the given one. */
const clockAt = (moment: number): number => moment - new Date(moment).getTimezoneOffset() * MINUTE_MS

const momentOf = (clock: number): number => {
  const shown = new Date(clock)
  const day = new Date(shown.getUTCFullYear(), shown.getUTCMonth(), shown.getUTCDate())
  return day.setHours(
    shown.getUTCHours(),
    shown.getUTCMinutes(),
    shown.getUTCSeconds(),
    shown.getUTCMilliseconds(),
  )
}

/**
 * The task with the dates that somebody has chosen, whichever time zone they are in now. A day that began at midnight
 * begins on the evening before further west: what comes every third month would come in other months.
 */
export const withChosenDates = (task: ScheduledTask): ScheduledTask => {
  const { schedule, chosenDates } = task
  // Hours and minutes count from a moment, which is the same everywhere.
  if (schedule.kind === 'once' || !schedule.recurrence.timeOfDay) return task
  if (!chosenDates) return { ...task, chosenDates: each(schedule, clockAt) }
  const dates = each(chosenDates, momentOf)
  const isHere = dates.startAt === schedule.startAt && dates.endAt === schedule.endAt
  return isHere ? task : { ...task, schedule: { ...schedule, ...dates } }
}
