import type { TabularFormat } from '#shared/files'
import { readNumber } from './values.ts'

/** The most data rows that are kept of a file. */
export const MAX_ROWS = 200_000

/** A file with rows and columns, as it was read. */
export interface LoadedTable {
  readonly format: TabularFormat
  readonly columns: readonly string[]
  /** The texts of the cells. A row may be shorter or longer than `columns`. */
  readonly rows: readonly Row[]
  /** The name of a last line that adds up the others. It counts as none of them. */
  readonly total?: string
  /** The file has more rows than were kept. */
  readonly rowLimitHit: boolean
  /** The sheet that was read, in a workbook. */
  readonly sheetName?: string
  /** With their names in quotes, and those that people don't see marked. */
  readonly otherSheets?: readonly string[]
  /** A cell such as "1.200" of a file that doesn't tell whether its point stands before decimals. */
  readonly doubtfulNumber?: string
}

export type Row = readonly string[]

/** A cell that the row is too short for counts as empty. */
export const cellOf = (row: Row, column: number): string => row[column]?.trim() ?? ''

const HEADER_SEARCH_ROWS = 10
/** A title above the table stands alone in its row. */
const LEAST_HEADER_CELLS = 2

/** Where the names of the columns stand, which may have a title above them. */
export const headerIndex = (records: readonly Row[]): number => {
  const first = records
    .slice(0, HEADER_SEARCH_ROWS)
    .findIndex((cells) => cells.filter((cell) => cell.trim()).length >= LEAST_HEADER_CELLS)
  return Math.max(0, first)
}

/** Each column has a name of its own, by which the model asks for it. */
const nameColumns = (header: Row): string[] => {
  const met = new Map<string, number>()
  return header.map((cell, index) => {
    const name = cell.trim() || `column_${index + 1}`
    const count = (met.get(name) ?? 0) + 1
    met.set(name, count)
    return count === 1 ? name : `${name}_${count}`
  })
}

/** The fewest rows whose sum makes a line their total. One that isn't called so may fit fewer by chance. */
const LEAST_ADDED = { named: 2, other: 3 } as const
/** How far a sum may be off: the last digit that is shown may be rounded. */
const ROUNDED = 0.011

/** A text that stands alone in its line. */
const isFootnote = (row: Row): boolean => {
  const [text = '', ...others] = row.filter((cell) => cell.trim())
  return others.length === 0 && readNumber(text.trim()) === null
}

const totalNames = /total|^sum(?:m[ae])?\b|gesamt|^som(?:me|ma)\b|^suma\b|合計|合计|总计|總計/i

/**
 * Whether the last row adds up those above it: as one of them it would spoil every sum and average. One that is
 * called so may hold an average as well; of one without a name every number has to add up.
 */
const endsWithTotal = (rows: readonly Row[], columns: number): boolean => {
  const last = rows.at(-1) ?? []
  const cells = Array.from({ length: columns }, (_, column) => cellOf(last, column))
  const isNamed = totalNames.test(cells.find(Boolean) ?? '')
  const least = LEAST_ADDED[isNamed ? 'named' : 'other']
  if (rows.length <= least || (cells[0] && !isNamed)) return false
  // Beside its name a total has only numbers, or cells that it leaves empty.
  const texts = cells.filter((cell) => cell && readNumber(cell) === null)
  if (!cells.includes('') && texts.length > 1) return false
  const addsUp = cells.flatMap((cell, column) => {
    const total = readNumber(cell)
    if (!total) return []
    const added = rows.slice(0, -1).map((row) => readNumber(cellOf(row, column)) ?? 0)
    const sum = added.reduce((one, other) => one + other, 0)
    return added.filter(Boolean).length >= least && Math.abs(sum - total) < ROUNDED
  })
  return isNamed ? addsUp.includes(true) : addsUp.length > 0 && !addsUp.includes(false)
}

/** No spreadsheet has more. */
const MOST_COLUMNS = 16_384

/** How many records a reader has to find to know whether there are too many. */
export const MOST_RECORDS = HEADER_SEARCH_ROWS + MAX_ROWS + 1

/** Makes a table of everything that stands in a file, with what is above its header left out. */
export const tableOf = (
  records: readonly Row[],
  about: Pick<LoadedTable, 'format' | 'sheetName' | 'otherSheets' | 'doubtfulNumber'>,
): LoadedTable => {
  const header = headerIndex(records)
  const names = records[header] ?? []
  if (names.length > MOST_COLUMNS)
    throw new Error(`This is no table: its first line has ${names.length} cells.`)
  const rows = records.slice(header + 1, header + 1 + MAX_ROWS)
  const rowLimitHit = records.length > header + 1 + MAX_ROWS
  const table = { ...about, columns: nameColumns(names), rows, rowLimitHit }
  const end = rows.findLastIndex((row) => !isFootnote(row)) + 1
  if (rowLimitHit || !endsWithTotal(rows.slice(0, end), names.length)) return table
  return { ...table, rows: rows.slice(0, end - 1), total: rows[end - 1]?.find((cell) => cell.trim()) ?? '' }
}
