const DAY_MS = 24 * 60 * 60_000

export const units = ['days', 'working days', 'weeks', 'months', 'years'] as const
type Unit = (typeof units)[number]

const isWorkingDay = (date: Date): boolean => date.getUTCDay() % 6 !== 0

const addDays = (date: Date, days: number): Date => new Date(date.getTime() + days * DAY_MS)

/** A month after 31 January is the last day of February, not a day in March. */
const addMonths = (date: Date, months: number): Date => {
  const moved = new Date(date)
  moved.setUTCMonth(moved.getUTCMonth() + months)
  return moved.getUTCDate() === date.getUTCDate() ? moved : addDays(moved, -moved.getUTCDate())
}

/** The date that lies so far after another, or before it for a negative amount. */
export const dateAfter = (start: Date, amount: number, unit: Unit): Date => {
  if (unit === 'days') return addDays(start, amount)
  if (unit === 'weeks') return addDays(start, 7 * amount)
  if (unit !== 'working days') return addMonths(start, unit === 'years' ? 12 * amount : amount)
  let date = start
  for (let left = Math.abs(amount); left > 0; ) {
    date = addDays(date, Math.sign(amount))
    if (isWorkingDay(date)) left -= 1
  }
  return date
}

/** The days from one date to another, the second one counted. */
export const daysBetween = (from: Date, to: Date) => {
  const days = Math.round((to.getTime() - from.getTime()) / DAY_MS)
  let workingDays = 0
  for (let day = 1; day <= Math.abs(days); day++)
    if (isWorkingDay(addDays(days < 0 ? to : from, day))) workingDays += 1
  return { days, workingDays }
}

/** The week's number as most of the world counts: the first one has the year's first Thursday. */
export const weekOf = (date: Date): number => {
  const thursday = addDays(date, 4 - (date.getUTCDay() || 7))
  const firstDay = Date.UTC(thursday.getUTCFullYear(), 0, 1)
  return Math.floor((thursday.getTime() - firstDay) / (7 * DAY_MS)) + 1
}
