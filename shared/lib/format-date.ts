/** "Jan 5 · 3:07 PM", in the manner of the language. A date that can't be read stays as it is. */
export const formatDate = (value: string | number | Date, language: string): string => {
  const date = new Date(value)
  if (Number.isNaN(date.getTime())) return String(value)
  const day = new Intl.DateTimeFormat(language, { month: 'short', day: 'numeric' })
  const time = new Intl.DateTimeFormat(language, { hour: 'numeric', minute: '2-digit' })
  return `${day.format(date)} · ${time.format(date)}`
}
