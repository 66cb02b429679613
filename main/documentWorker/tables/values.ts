const plainNumber = /^-?\d+(?:\.\d+)?$/
const address = /^(?:(?:1?\d?\d|2[0-4]\d|25[0-5])(?:\.(?=\d)|$)){4}$/
/** Such as "1,200.50", and "1,00,000" as in India. */
const withPoint = /^(?!$)(?:\d*|[1-9]\d{0,2}(?:,\d{3})+|[1-9]\d?(?:,\d\d)+,\d{3})(?:\.\d+)?$/
/** Such as "1.200,50". */
const withComma = /^(?!$)(?:\d*|[1-9]\d{0,2}(?:\.\d{3})+)(?:,\d+)?$/

/** Whether signs are a number with a point before its decimals. "1.200" and "1,200" may have a comma there as well. */
export const fitsPoint = (signs: string): boolean => withPoint.test(signs)

export const fitsComma = (signs: string): boolean => withComma.test(signs) && !address.test(signs)

/** Whatever is longer is no number, and may take long to look at. */
const LONGEST_NUMBER = 100

/** In front of a number or behind it. */
const currency =
  /(?:(?<!\p{L})[A-Z]{1,2})?\$|[\p{Sc}円元]|(?<!\p{L})(?:EUR|USD|GBP|CHF|JPY|CNY|AUD|CAD|SEK|NOK|DKK|PLN|CZK|kr|zł|Kč|Fr)(?!\p{L})\.?/gu

const bare = /^[-\d.,]{0,29}\d$/
/** No currency has one. */
const longWord = /[a-z]{4}/i

/** What a number is written with, without its currency and what stands only between its thousands. */
const bareNumber = (cell: string): string => {
  if (bare.test(cell)) return cell
  if (cell.length > LONGEST_NUMBER || longWord.test(cell)) return ''
  const joined = cell
    .replace(currency, '')
    .replace(/(?<=\d)[\s'’](?=\d{3}(?!\d))/g, '')
    .trim()
    // Such as "1.200,-" and "45.–".
    .replace(/(?<=\d[.,])[-–—]{1,2}$/, '00')
  return /\d\s+\d/.test(joined)
    ? ''
    : joined
        .replace(/\s/g, '')
        .replace(/%$/, '')
        .replace(/^\u2212/, '-')
}

/** Programs for accounts put the minus behind the number. */
const numberForm = /^([-+]?)(\(?)([\d.,]+)(\)?)(-?)$/

/** The digits, points and commas of a number; empty for a text that can't be one. */
export const signsOf = (cell: string): string => numberForm.exec(bareNumber(cell))?.[3] ?? ''

/** The number that a cell shows, such as "$1,200" or "(12)", which is below zero; null for any other text. */
export const readNumber = (cell: string): number | null => {
  if (plainNumber.test(cell)) return Number(cell)
  const [, sign, open, signs = '', close, minus] = numberForm.exec(bareNumber(cell)) ?? []
  if ((open && (sign || !close)) || (minus && (sign || close))) return null
  const size = fitsPoint(signs)
    ? Number(signs.replaceAll(',', ''))
    : fitsComma(signs)
      ? Number(signs.replaceAll('.', '').replace(',', '.'))
      : null
  return size !== null && (sign === '-' || open || minus) ? -size : size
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

const LEAST_DECIMALS = 2
/** Places on a map have six. What comes out of a formula may have many more, which mean nothing. */
const MOST_DECIMALS = 6
const formats = Array.from(
  { length: MOST_DECIMALS + 1 },
  (_, decimals) => new Intl.NumberFormat('en-US', { maximumFractionDigits: decimals }),
)
/** Two decimals would leave nothing of them. */
const small = new Intl.NumberFormat('en-US', { maximumSignificantDigits: 2 })
/** Computers hold 4.075 as a little less, which would round it down: only the digits that they are sure of count. */
const SURE_DIGITS = 15

/** A number as answers have it, with as many decimals as the numbers have that it was made of. */
export const formatNumber = (value: number, decimals = LEAST_DECIMALS): string => {
  const shown = Math.max(decimals, LEAST_DECIMALS)
  const isSmall = value !== 0 && Math.abs(value) < 10 ** -shown
  const format = isSmall ? small : formats[shown]
  return (format ?? small).format((value || 0).toPrecision(SURE_DIGITS) as `${number}`)
}

/** Whether so many decimals are enough for a number. */
const hasDecimals = (number: number, decimals: number): boolean =>
  Number.isInteger(number) || Number(number.toFixed(decimals)) === number

/** Adds up numbers, and keeps what a plain sum of many of them would lose to rounding. */
export class Sum {
  /** As many as the number with most of them has. */
  decimals = 0
  #sum = 0
  #lost = 0

  add(number: number): void {
    const sum = this.#sum + number
    this.#lost +=
      Math.abs(this.#sum) >= Math.abs(number) ? this.#sum - sum + number : number - sum + this.#sum
    this.#sum = sum
    while (this.decimals < MOST_DECIMALS && !hasDecimals(number, this.decimals)) this.decimals++
  }

  get value(): number {
    return this.#sum + this.#lost
  }

  get text(): string {
    return formatNumber(this.value, this.decimals)
  }
}

export const formatShare = (count: number, total: number): string =>
  `${(total === 0 ? 0 : (100 * count) / total).toFixed(1)}%`
