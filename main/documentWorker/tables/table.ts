import type { TabularFormat } from '#shared/files'
import type { DoubtfulNumber } from './clear-numbers.ts'
import type { Row } from './row.ts'
import { withoutTotals } from './totals.ts'
import { readDate, readNumber } from './values.ts'

/** The most data rows that are kept of a file. */
export const MAX_ROWS = 200_000

/** A file with rows and columns, as it was read. */
export interface LoadedTable {
  readonly format: TabularFormat
  readonly columns: readonly string[]
  /** The texts of the cells. A row may be shorter or longer than `columns`. */
  readonly rows: readonly Row[]
  /** The names of the lines that add up others. They are none of the rows. */
  readonly totals?: readonly string[]
  /** The last row, where it may be the total of the others or what is left of them. */
  readonly maybeTotal?: Row
  /** How many lines below the rows only tell about them. */
  readonly notes?: number
  /** The file has more rows than were kept. */
  readonly rowLimitHit: boolean
  /** The sheet that was read, in a workbook. */
  readonly sheetName?: string
  /** With their names in quotes, and those that people don't see marked. */
  readonly otherSheets?: readonly string[]
  /** For each column with numbers such as "1.200" that nothing tells how to read. */
  readonly doubtful?: readonly DoubtfulNumber[]
}

const HEADER_SEARCH_ROWS = 10
/** As many rows tell how wide the table is. */
const MEASURED_ROWS = 50
/** A title above the table stands alone in its row. */
const LEAST_HEADER_CELLS = 2

const yearOrTime = /^(?:19|20)\d\d$|^\d\d?:\d\d$/
/** Names of columns are no values, but may be years, or hours in a timetable. */
const hasValue = (record: Row): boolean =>
  record
    .map((cell) => cell.trim())
    .some((cell) => !yearOrTime.test(cell) && (readNumber(cell) !== null || readDate(cell) !== null))

/**
 * Where the names of the columns stand, which may have a title above them. Banks put more there, such as "Period:" and
 * the days: lines that are no more than half as wide as the table. Above the first values such a line names some of the
 * columns. Between them may stand the name of a group, as in accounts: "Income".
 */
export const headerIndex = (records: readonly Row[]): number => {
  const widths = records.slice(0, MEASURED_ROWS).map((cells) => cells.filter((cell) => cell.trim()).length)
  const usual = widths.toSorted((one, other) => one - other)[Math.floor(widths.length / 2)] ?? 0
  const first = widths
    .slice(0, HEADER_SEARCH_ROWS)
    .findIndex((width) => width >= LEAST_HEADER_CELLS && width > usual / 2)
  const values = records[first] ?? []
  if (!hasValue(values)) return Math.max(0, first)
  const names = records
    .slice(0, first)
    .findLastIndex(
      (cells, index) =>
        (index === first - 1 && (widths[index] ?? 0) >= LEAST_HEADER_CELLS) ||
        (cells.length === values.length && cells.slice(1).some((cell) => cell.trim())),
    )
  return names < 0 ? first : names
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

/** No spreadsheet has more. */
const MOST_COLUMNS = 16_384

/** How many records a reader has to find to know whether there are too many. */
export const MOST_RECORDS = HEADER_SEARCH_ROWS + MAX_ROWS + 1

/** Makes a table of everything that stands in a file, with what is above its header left out. */
export const tableOf = (
  records: readonly Row[],
  about: Pick<LoadedTable, 'format' | 'sheetName' | 'otherSheets' | 'doubtful'>,
): LoadedTable => {
  const header = headerIndex(records)
  const names = records[header] ?? []
  if (names.length > MOST_COLUMNS)
    throw new Error(`This is no table: its first line has ${names.length} cells.`)
  const columns = nameColumns(names)
  const below = records.slice(header + 1, header + 1 + MAX_ROWS)
  // Files that were joined have the names again among their values.
  const isNames = (row: Row) => row[0] === names[0] && row.join('\n') === names.join('\n')
  const hasNamesAgain = hasValue(below[0] ?? []) && !hasValue(names) && below.some(isNames)
  const { rows, totals, notes, maybeTotal } = withoutTotals(
    hasNamesAgain ? below.filter((row) => !isNames(row)) : below,
    columns,
  )
  const rowLimitHit = records.length > header + 1 + MAX_ROWS
  return {
    ...about,
    columns,
    rows,
    rowLimitHit,
    ...(totals.length > 0 && { totals }),
    ...(notes && { notes }),
    ...(maybeTotal && { maybeTotal }),
  }
}
