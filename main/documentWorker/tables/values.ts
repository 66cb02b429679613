const plainNumber = /^-?\d+(?:\.\d+)?$/
const writtenNumber = /^-?\(?\d*\.?\d+\)?$/
/** Such as "1.200,50" or "0,5", but not "1,200", which is more than a thousand. */
const decimalComma = /^[-(]*(?:\d{1,3}(?:\.\d{3})+,\d+|\d+,(?:\d\d?|\d{4,})|(?:0|\d{4,}),\d+)\)?$/

/** The number that a cell shows, such as "$1,200" or "(12)", which is below zero; null for any other text. */
export const readNumber = (cell: string): number | null => {
  if (plainNumber.test(cell)) return Number(cell)
  // Longer ones are no numbers, and some of them take long to look at.
  if (cell.length > 100) return null
  const written = cell
    .replace(/[$£€¥￥₹\s]/g, '')
    .replace(/%$/, '')
    .replace(/^\u2212/, '-')
    .replace(/(?<=\d)['’](?=\d{3}(?!\d))/g, '')
  const text = decimalComma.test(written)
    ? written.replaceAll('.', '').replace(',', '.')
    : written.replaceAll(',', '')
  if (!writtenNumber.test(text)) return null
  if (text.startsWith('(')) return text.endsWith(')') ? -Number(text.slice(1, -1)) : null
  return text.startsWith('-(') ? null : Number(text.replace(')', ''))
}

/** The year comes first, so that nobody can take the month for the day. */
const writtenDate =
  /^(\d{4})([-/])(\d\d?)\2(\d\d?)(?:[T ](\d\d:\d\d(?::\d\d(?:\.\d+)?)?)(Z|[+-]\d\d:?\d\d)?)?$/

/** The time that a cell names, such as "2026-03-01 14:30" or "2026/3/1"; null for any other text. */
export const readDate = (cell: string): number | null => {
  const [, year, , month = '', day = '', time = '00:00', zone = 'Z'] = writtenDate.exec(cell.trim()) ?? []
  if (!year) return null
  const value = Date.parse(
    `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}T${time}${zone.replace(/(\d\d)(\d\d)$/, '$1:$2')}`,
  )
  return Number.isNaN(value) ? null : value
}

const collator = new Intl.Collator('en')

export const compareTexts = (one: string, other: string): number => collator.compare(one, other)

const writtenYear = /^\d{4}$/

/**
 * Compares cells with one value: with a number those that have one, else as dates where both are, else as texts. The
 * rest is NaN, neither more nor less than the value.
 */
export const comparisonWith = (value: string): ((cell: string) => number) => {
  const number = readNumber(value)
  const date = readDate(value)
  const text = value.trim().toLowerCase()
  return (cell) => {
    const cellNumber = number === null ? null : readNumber(cell)
    if (number !== null && cellNumber !== null) return cellNumber - number
    // "2026" is also the beginning of a date.
    if (number !== null && !(writtenYear.test(text) && readDate(cell) !== null)) return Number.NaN
    const cellDate = date === null ? null : readDate(cell)
    if (date !== null && cellDate !== null) return cellDate - date
    return compareTexts(cell.trim().toLowerCase(), text)
  }
}

const twoDecimals = new Intl.NumberFormat('en-US', { maximumFractionDigits: 2 })
/** Two decimals would leave nothing of them. */
const small = new Intl.NumberFormat('en-US', { maximumSignificantDigits: 2 })

export const formatNumber = (value: number): string =>
  (value !== 0 && Math.abs(value) < 0.01 ? small : twoDecimals).format(value || 0)

export const formatShare = (count: number, total: number): string =>
  `${(total === 0 ? 0 : (100 * count) / total).toFixed(1)}%`
