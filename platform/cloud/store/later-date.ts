/**
 * The date of a change. Records with the same date count as unchanged, so two changes within one
 * millisecond still get two dates.
 */
export const laterDate = (previous: string | undefined, now: number): string =>
  new Date(Math.max(now, previous ? Date.parse(previous) + 1 : 0)).toISOString()
