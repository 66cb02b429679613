import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const MONTH = 30 * DAY
const YEAR = 365 * DAY

/** What a distance below the first number is counted in, and how it is told, past and future. */
const steps = [
  [MINUTE, MINUTE, 'common:time.justNow', 'common:time.minutesAhead'],
  [HOUR, MINUTE, 'common:time.minutesAgo', 'common:time.minutesAhead'],
  [DAY, DAY, 'common:time.today', 'common:time.todayAhead'],
  [2 * DAY, DAY, 'common:time.yesterday', 'common:time.tomorrow'],
  [MONTH, DAY, 'common:time.daysAgo', 'common:time.daysAhead'],
  [YEAR, MONTH, 'common:time.monthsAgo', 'common:time.monthsAhead'],
  [Number.POSITIVE_INFINITY, YEAR, 'common:time.yearsAgo', 'common:time.yearsAhead'],
] as const

/** Tells how far away a time is, in words: "5 minutes ago", "tomorrow". */
export const useRelativeTime = (): ((date: Date | string) => string) => {
  const { t } = useTranslation()
  return useCallback(
    (date) => {
      const ahead = new Date(date).getTime() - Date.now()
      const distance = Math.abs(ahead)
      const step = steps.find(([limit]) => distance < limit)
      // A text that is no date
      if (!step) return ''
      const [, unit, agoKey, aheadKey] = step
      return t(ahead > 0 ? aheadKey : agoKey, { count: Math.max(1, Math.floor(distance / unit)) })
    },
    [t],
  )
}
