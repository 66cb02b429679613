import type { DocumentFormat } from '#shared/files'
import { plainMarkdown } from '../documents/markdown/index.ts'
import { readDelimited } from './delimited.ts'
import { renderTable } from './render.ts'
import { cellOf, type Row } from './row.ts'
import { type LoadedTable, MOST_RECORDS } from './table.ts'

const field = (text: string): string => (/[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text)

/** Rows with every column, or with some of them, as a file that spreadsheets open. */
export const matchingRowsCsv = (
  { columns }: Pick<LoadedTable, 'columns'>,
  rows: readonly Row[],
  some: readonly number[] = [],
): string => {
  const chosen = some.length > 0 ? some : [...columns.keys()]
  return [columns, ...rows]
    .map((row) => chosen.map((column) => field(cellOf(row, column))).join(','))
    .join('\n')
}

/** The same rows as a table in Markdown, which becomes a table in a document. Workbooks take its texts as they are. */
export const csvToMarkdown = (csv: string, format: DocumentFormat): string => {
  const records = readDelimited(csv, ',', MOST_RECORDS)
  const [header = [], ...rows] = format === 'xlsx' ? records : records.map((row) => row.map(plainMarkdown))
  return renderTable(header, rows)
}
