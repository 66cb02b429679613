/**
 * "Jan 5 · 3:07 PM", in the manner of the language, with the year where it isn't this one. A date that can't be read
 * stays as it is.
 */
export const formatDate = (value: string | number | Date, language: string): string => {
  const date = new Date(value)
  if (Number.isNaN(date.getTime())) return String(value)
  const isThisYear = date.getFullYear() === new Date().getFullYear()
  const day = new Intl.DateTimeFormat(language, {
    month: 'short',
    day: 'numeric',
    ...(!isThisYear && { year: 'numeric' }),
  })
  const time = new Intl.DateTimeFormat(language, { hour: 'numeric', minute: '2-digit' })
  return `${day.format(date)} · ${time.format(date)}`
}

/** "12K", in the manner of the language. */
export const formatLargeNumber = (
  value: unknown,
  locale: string,
  translate: (key: string) => string,
): string =>
  typeof value === 'number' && !Number.isNaN(value)
    ? new Intl.NumberFormat(locale, { notation: 'compact', compactDisplay: 'short' }).format(value)
    : translate('common:invalidNumber')

/** A parameter's name for people: "maxRetryCount" becomes "Max retry count". */
export const humanizeKey = (key: string): string => {
  const words = key
    .replace(/[_-]+/g, ' ')
    .replace(/([a-z\d])([A-Z])/g, '$1 $2')
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase()
  return words.charAt(0).toUpperCase() + words.slice(1)
}

/** A parameter's value for people. */
export const formatParamValue = (value: unknown): string => {
  if (value === null || value === undefined) return '—'
  if (typeof value !== 'object') return String(value)
  try {
    return JSON.stringify(value, null, 2)
  } catch {
    return String(value)
  }
}
