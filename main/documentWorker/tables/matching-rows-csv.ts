import { readDelimited } from './delimited.ts'
import { renderTable } from './render.ts'
import { cellOf, type LoadedTable, MOST_RECORDS, type Row } from './table.ts'

const field = (text: string): string => (/[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text)

/** Rows with every column, as a file that spreadsheets open. */
export const matchingRowsCsv = ({ columns }: Pick<LoadedTable, 'columns'>, rows: readonly Row[]): string =>
  [columns, ...rows.map((row) => columns.map((_, column) => cellOf(row, column)))]
    .map((cells) => cells.map(field).join(','))
    .join('\n')

/** The same rows as a table in Markdown, which becomes a table in a document. */
export const csvToMarkdown = (csv: string): string => {
  const [header = [], ...rows] = readDelimited(csv, ',', MOST_RECORDS)
  return renderTable(header, rows)
}
