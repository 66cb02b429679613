import type { Row } from './row.ts'

/** No cell of a spreadsheet holds as much; a file that is no real table may. */
const LONGEST_CELL = 32_767

/** For a text that must stay within its line. */
export const withoutBreaks = (text: string): string => text.replace(/\r?\n/g, ' ')

/** A row of a table in Markdown, whose cells are written so already. */
export const tableLine = (cells: readonly string[]): string => `| ${cells.join(' | ')} |`

const escaped = (cell: string): string => withoutBreaks(cell.slice(0, LONGEST_CELL).replaceAll('|', '\\|'))

/** The table in Markdown. */
export const renderTable = (header: readonly string[], rows: readonly Row[]): string =>
  [
    tableLine(header.map(escaped)),
    tableLine(header.map(() => '---')),
    ...rows.map((row) => tableLine(row.map(escaped))),
  ].join('\n')
