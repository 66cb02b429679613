import type { Row } from './table.ts'

/** No cell of a spreadsheet holds as much; a file that is no real table may. */
const LONGEST_CELL = 32_767

/** For a text that must stay within its line. */
export const inOneLine = (text: string): string => text.replace(/\r?\n/g, ' ')

const line = (cells: readonly string[]): string => `| ${cells.join(' | ')} |`

const escaped = (cell: string): string => inOneLine(cell.slice(0, LONGEST_CELL).replaceAll('|', '\\|'))

/** The table in Markdown. */
export const renderTable = (header: readonly string[], rows: readonly Row[]): string =>
  [
    line(header.map(escaped)),
    line(header.map(() => '---')),
    ...rows.map((row) => line(row.map(escaped))),
  ].join('\n')
