import type { NumberFormat } from '../workbooks/formats.ts'
import { cellOf, type Row } from './row.ts'
import { currency, isBetweenDigits } from './values.ts'

const codes = new Set(Intl.supportedValuesOf('currency'))
/** The currency codes of signs and short names. */
const codeOf: Readonly<Record<string, string>> = {
  '€': 'EUR',
  $: 'USD',
  US$: 'USD',
  '£': 'GBP',
  円: 'JPY',
  元: 'CNY',
  Fr: 'CHF',
  zł: 'PLN',
  Kč: 'CZK',
}

/** Codes that are words, too. A column with nothing else may have nothing to do with money. */
const alsoWords = new Set('ALL AMD BAM BOB COP CUP GEL LAK MAD MOP PEN RON SAR SOS TOP TRY'.split(' '))

/** Several countries write theirs so. */
const sharedSigns: Readonly<Record<string, readonly string[]>> = {
  '¥': ['JPY', 'CNY'],
  kr: ['SEK', 'NOK', 'DKK'],
}

/** "¥" beside "元" is no other currency. */
const dropShared = (found: Set<string>): void => {
  for (const [sign, codes] of Object.entries(sharedSigns))
    if (codes.some((code) => found.has(code))) found.delete(sign)
}

/** The currency that stands in a text; undefined where there is none. */
const currencyIn = (text: string): string | undefined => {
  if (isBetweenDigits(text)) return undefined
  const sign = text.match(currency)?.[0].replace('.', '')
  return sign && (codeOf[sign] ?? sign)
}

/** The different currencies in a column that holds nothing else; else none. */
const currenciesAlone = (rows: readonly Row[], column: number): Set<string> => {
  const found = new Set<string>()
  for (const row of rows) {
    const cell = cellOf(row, column)
    if (!cell) continue
    const isAlone = codes.has(cell) || !cell.replace(currency, '')
    if (!isAlone) return new Set()
    found.add(currencyIn(cell) ?? cell)
  }
  dropShared(found)
  return [...found].every((each) => alsoWords.has(each)) ? new Set() : found
}

const listed = (currencies: ReadonlySet<string>): string => [...currencies].slice(0, 5).join(', ')

/**
 * Tells when numbers of a column are in several currencies, so that one figure for all of them means nothing. The
 * currencies stand beside the numbers or in a column of their own, by which the rows may be grouped already.
 */
export const aboutCurrencies = (
  columns: readonly string[],
  rows: readonly Row[],
  column: number,
  groupedBy?: number,
): string => {
  const name = columns[column] ?? ''
  const inCells = new Set<string>()
  for (const row of rows) {
    const found = currencyIn(cellOf(row, column))
    if (found) inCells.add(found)
  }
  dropShared(inCells)
  if (inCells.size > 1)
    return `"${name}" holds several currencies (${listed(inCells)}), and one figure for all of them means nothing. Ask for each of them, with a filter on "${name}" that "contains" how it is written.`
  if (inCells.size > 0 || currencyIn(name)) return ''
  for (const [index, other] of columns.entries()) {
    const alone = index === column || index === groupedBy ? new Set<string>() : currenciesAlone(rows, index)
    if (alone.size > 1)
      return `"${other}" names several currencies (${listed(alone)}). Where "${name}" is money, one figure for all of them means nothing: ask for each of them, with group_by or a filter on "${other}".`
  }
  return ''
}

/** Such as "[$CHF-807]", where the language of the currency is told as well. */
const signInBrackets = /\[\$([^\]-]*)[^\]]*\]/g

/** The currencies that a sheet shows beside its numbers. They are no part of the cells, but of how these look. */
export class ShownCurrencies {
  readonly #ofStyles: readonly (string | undefined)[]
  /** For each column the currencies of its rows. */
  readonly #columns = new Map<number, Map<number, string>>()

  constructor(formats: readonly NumberFormat[]) {
    this.#ofStyles = formats.map(({ description = '' }) =>
      currencyIn(description.replace(signInBrackets, '$1')),
    )
  }

  add(row: number, column: number, style = '0'): void {
    const shown = this.#ofStyles[Number(style)]
    if (!shown) return
    const rows = this.#columns.get(column)
    if (rows) rows.set(row, shown)
    else this.#columns.set(column, new Map([[row, shown]]))
  }

  /** Writes them behind the numbers of each column that has several, so that nobody takes them for one. */
  write(records: readonly Row[]): readonly Row[] {
    const mixed = [...this.#columns].filter(([, rows]) => new Set(rows.values()).size > 1)
    if (mixed.length === 0) return records
    return records.map((record, row) =>
      record.map((cell, column) => {
        const shown = mixed.find(([index]) => index === column)?.[1].get(row)
        return shown ? `${cell} ${shown}` : cell
      }),
    )
  }
}
