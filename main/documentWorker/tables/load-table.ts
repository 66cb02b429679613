import { readFile } from 'node:fs/promises'
import { decodeText } from '#main/node'
import type { TabularFormat } from '#shared/files'
import { firstSheetOf, openWorkbook, readSheet } from '../workbooks/index.ts'
import { layoutOf, readDelimited } from './delimited.ts'
import type { Row } from './row.ts'
import { type LoadedTable, MOST_RECORDS, tableOf } from './table.ts'
import { withPlainWholeNumbers } from './whole-numbers.ts'

const isSame = (one: string, other: string): boolean =>
  one.trim().toLowerCase() === other.trim().toLowerCase()

const loadSheet = (packed: Uint8Array, wanted = ''): LoadedTable => {
  const workbook = openWorkbook(packed)
  const { sheets } = workbook
  const sheet = sheets.find(({ name }) => isSame(name, wanted)) ?? firstSheetOf(workbook)
  if (!sheet) return tableOf([], { format: 'xlsx' })
  const records: Row[] = []
  readSheet(workbook, sheet, {
    row: ({ cells }) => {
      // A cell may have a colour and nothing in it. At the end of a row it is no column.
      const filled = cells.filter(({ text }) => text)
      if (filled.length === 0) return false
      const record: string[] = []
      for (const { column, text } of filled) {
        while (record.length < column - 1) record.push('')
        record[column - 1] = text
      }
      records.push(record)
      return records.length >= MOST_RECORDS
    },
  })
  const otherSheets = sheets
    .filter((other) => other !== sheet)
    .map(({ name, isHidden }) => `"${name}"${isHidden ? ' (hidden)' : ''}`)
  return tableOf(records, { format: 'xlsx', sheetName: sheet.name, otherSheets })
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
  const records = readDelimited(text, delimiter, MOST_RECORDS, start)
  if (delimiter === ',') return tableOf(records, { format })
  const { records: plain, doubtful } = withPlainWholeNumbers(records)
  // People of every country part cells by tabs: there a number must tell that theirs have a comma before decimals.
  if (delimiter !== ';' && doubtful) return tableOf(records, { format })
  return tableOf(plain, { format, ...(doubtful && { doubtfulNumber: doubtful }) })
}
