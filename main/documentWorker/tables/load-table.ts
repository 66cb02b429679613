import { readFile } from 'node:fs/promises'
import { decodeText } from '#main/node'
import type { TabularFormat } from '#shared/files'
import { firstSheetOf, openWorkbook, readSheet } from '../workbooks/index.ts'
import { withClearNumbers } from './clear-numbers.ts'
import { ShownCurrencies } from './currencies.ts'
import { layoutOf, readDelimited } from './delimited.ts'
import type { Row } from './row.ts'
import { type LoadedTable, MOST_RECORDS, tableOf } from './table.ts'

const isSame = (one: string, other: string): boolean =>
  one.trim().toLowerCase() === other.trim().toLowerCase()

/** How many columns are empty before the first one. Many a table begins in the middle of its sheet. */
const emptyBefore = (records: readonly Row[]): number => {
  let fewest = Number.POSITIVE_INFINITY
  for (const row of records) {
    const filled = row.findIndex((cell) => cell.trim())
    if (filled === 0) return 0
    if (filled > 0) fewest = Math.min(fewest, filled)
  }
  return Number.isFinite(fewest) ? fewest : 0
}

/** The records from their first column on. */
const fromFirst = (records: readonly Row[], empty = emptyBefore(records)): readonly Row[] =>
  empty > 0 ? records.map((row) => row.slice(empty)) : records

const loadSheet = (packed: Uint8Array, wanted = ''): LoadedTable => {
  const workbook = openWorkbook(packed)
  const { sheets } = workbook
  const sheet = sheets.find(({ name }) => isSame(name, wanted)) ?? firstSheetOf(workbook)
  if (!sheet) return tableOf([], { format: 'xlsx' })
  const records: Row[] = []
  /** The same without what is a number already. */
  const written: Row[] = []
  const gaps = new Set<number>()
  let next = 1
  const currencies = new ShownCurrencies(workbook.numberFormats)
  readSheet(workbook, sheet, {
    row: ({ cells, number }) => {
      // A cell may have a colour and nothing in it. At the end of a row it is no column.
      const filled = cells.filter(({ text }) => text)
      if (filled.length === 0) return false
      if (number > next) gaps.add(records.length)
      next = number + 1
      const width = Math.max(...filled.map(({ column }) => column))
      const record = new Array<string>(width).fill('')
      const texts = [...record]
      for (const { column, text, kind, attributes } of filled) {
        record[column - 1] = text
        if (kind === 'text') texts[column - 1] = text
        if (kind === 'number') currencies.add(records.length, column - 1, attributes.s)
      }
      records.push(record)
      written.push(texts)
      return records.length >= MOST_RECORDS
    },
  })
  const otherSheets = sheets
    .filter((other) => other !== sheet)
    .map(({ name, isHidden }) => `"${name}"${isHidden ? ' (hidden)' : ''}`)
  const shown = currencies.write(records)
  const clear = withClearNumbers(fromFirst(shown), '\t', fromFirst(written, emptyBefore(shown)))
  return tableOf(clear.records, {
    format: 'xlsx',
    sheetName: sheet.name,
    otherSheets,
    doubtfulNumbers: clear.doubtful,
    gaps,
  })
}

/** Reads a table whole. Throws when the file can't be read, or is no table. */
export const loadTable = async (
  path: string,
  format: TabularFormat,
  sheet?: string,
): Promise<LoadedTable> => {
  const bytes = await readFile(path)
  if (format === 'xlsx') return loadSheet(bytes, sheet)
  const written = decodeText(bytes)
  if (written === null) throw new Error(`"${path}" is not a text file.`)
  // Spreadsheets on a Mac may end their lines in its old way.
  const text = written.includes('\n') ? written : written.replaceAll('\r', '\n')
  const { delimiter, start } = format === 'csv' ? layoutOf(text) : { delimiter: '\t', start: 0 }
  const gaps = new Set<number>()
  const records = fromFirst(readDelimited(text, delimiter, MOST_RECORDS, start, gaps))
  // A long table without a point, whose commas only part its cells, needn't be looked through for decimals.
  const isWhole = !text.includes('.') && delimiter === ',' && !text.includes('"')
  const clear = isWhole ? { records, doubtful: [] } : withClearNumbers(records, delimiter)
  return tableOf(clear.records, { format, doubtfulNumbers: clear.doubtful, gaps })
}
