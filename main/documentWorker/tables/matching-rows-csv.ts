import { cellOf, type LoadedTable, type Row } from './table.ts'

const field = (text: string): string => (/[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text)

/** Rows with every column, as a file that spreadsheets open. */
export const matchingRowsCsv = ({ columns }: Pick<LoadedTable, 'columns'>, rows: readonly Row[]): string =>
  [columns, ...rows.map((row) => columns.map((_, column) => cellOf(row, column)))]
    .map((cells) => cells.map(field).join(','))
    .join('\n')
