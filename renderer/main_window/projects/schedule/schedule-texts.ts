import type { TFunction } from 'i18next'
import type { ComponentProps } from 'react'
import type { TinyLabel } from '#renderer/design-system/tiny'
import { i18n } from '#shared/localization'
import {
  intervalOf,
  type RecurringSchedule,
  type ScheduledRunStatus,
  type ScheduleFrequency,
  type ScheduleSpec,
} from '#shared/schedule'

const TEXTS = 'common:scheduledTasks'

/** By the names that the texts have for them. */
export const unitOf: Readonly<Record<ScheduleFrequency, string>> = {
  minutely: 'minute',
  hourly: 'hour',
  daily: 'day',
  weekly: 'week',
  monthly: 'month',
}

/** Some systems part the time from "AM" by a narrow blank, which looks like none in small type. */
const format = (time: number | Date, options: Intl.DateTimeFormatOptions): string =>
  new Intl.DateTimeFormat(i18n.language, options).format(time).replaceAll('\u202F', ' ')

const clockTime = { hour: 'numeric', minute: '2-digit' } as const

/** "Mar 5, 2026 · 9:07 AM", in the manner of the language. */
export const formatDateTime = (time: number): string =>
  `${format(time, { year: 'numeric', month: 'short', day: 'numeric' })} · ${format(time, clockTime)}`

/** From 0, a Sunday, to 6. */
export const weekdayName = (day: number, length: 'short' | 'long'): string =>
  // The first of that month was a Sunday.
  format(new Date(2023, 0, day + 1), { weekday: length })

const describeRecurrence = (t: TFunction, { startAt, recurrence }: RecurringSchedule): string => {
  const { frequency, daysOfWeek = [], dayOfMonth, timeOfDay } = recurrence
  const start = new Date(startAt)
  const pieces = [t(`${TEXTS}.summary.every.${unitOf[frequency]}`, { count: intervalOf(recurrence) })]
  if (frequency === 'weekly') {
    const days = daysOfWeek.length > 0 ? [...daysOfWeek].sort() : [start.getDay()]
    const names = days.map((day) => weekdayName(day, 'short')).join(', ')
    pieces.push(t(`${TEXTS}.summary.onDays`, { days: names }))
  }
  if (frequency === 'monthly')
    pieces.push(t(`${TEXTS}.summary.onDayOfMonth`, { day: dayOfMonth ?? start.getDate() }))
  if (frequency !== 'minutely' && frequency !== 'hourly') {
    const { hour, minute } = timeOfDay ?? { hour: start.getHours(), minute: start.getMinutes() }
    const time = format(new Date(2023, 0, 1, hour, minute), clockTime)
    pieces.push(t(`${TEXTS}.summary.atTime`, { time }))
  }
  return pieces.join(' ')
}

/** Says in one line when a task runs. */
export const describeSchedule = (t: TFunction, schedule: ScheduleSpec): string =>
  schedule.kind === 'once'
    ? t(`${TEXTS}.summary.once`, { datetime: formatDateTime(schedule.runAt) })
    : describeRecurrence(t, schedule)

interface StatusLook {
  readonly labelKey: string
  readonly variant: ComponentProps<typeof TinyLabel>['variant']
}

export const lookOfStatus: Readonly<Record<ScheduledRunStatus, StatusLook>> = {
  running: { labelKey: `${TEXTS}.status.running`, variant: 'accent' },
  success: { labelKey: `${TEXTS}.status.success`, variant: 'success' },
  failed: { labelKey: `${TEXTS}.status.failed`, variant: 'error' },
  interrupted: { labelKey: 'common:interrupted', variant: 'diminished_error' },
  missed: { labelKey: `${TEXTS}.status.missed`, variant: 'error' },
}
