import { resolveColumn } from './columns.ts'
import { renderTable, withoutBreaks } from './render.ts'
import { cellOf, type Row } from './row.ts'
import type { LoadedTable } from './table.ts'

/** The note that tells of rows which aren't listed begins with it. */
export const PARTIAL_LISTING_MARKER = 'SHOWING ROWS'

const MOST_LISTED = 200
/** A listing is cut down to these, and no further. */
const LEAST_COLUMNS = 2

const shownValue = (row: Row, column: number): string => cellOf(row, column) || '—'

const isEverything = (names: string): boolean => ['', '*', 'all'].includes(names.trim().toLowerCase())

/** The columns that somebody asked for by their names, and the names that no column has. */
export const requestedColumns = (columns: readonly string[], names = '') => {
  const asked = isEverything(names)
    ? []
    : names
        .split(',')
        .map((name) => name.trim())
        .filter(Boolean)
  const found = asked.map((name) => ({ name, column: resolveColumn(columns, name) }))
  return {
    requested: [...new Set(found.flatMap(({ column }) => (column < 0 ? [] : [column])))],
    unknown: found.flatMap(({ name, column }) => (column < 0 ? [name] : [])),
  }
}

/** Exports of address books have a hundred columns, which would leave no room for the rows. */
const MOST_NAMED = 25
const MOST_BLANK = 5

/** What the rows of a listing have in common. */
const sharedValues = (columns: readonly number[], row: Row, nameOf: (column: number) => string): string => {
  const filled = columns.filter((column) => cellOf(row, column))
  const blank = columns.length - filled.length
  const named = blank > MOST_BLANK ? filled : columns
  const pairs = named.map((column) => `${nameOf(column)}=${shownValue(row, column)}`)
  return [...pairs, ...(blank > MOST_BLANK ? [`${blank} columns without any value`] : [])].join('; ')
}

const identicalColumns = ({ columns }: LoadedTable, rows: readonly Row[]): number[] => {
  const [first] = rows
  return first && rows.length > 1
    ? [...columns.keys()].filter((column) =>
        rows.every((row) => cellOf(row, column) === cellOf(first, column)),
      )
    : []
}

const wholeNumber = (value: number | undefined): number => Math.max(0, Math.trunc(value ?? 0) || 0)

export interface ListingOptions {
  /** The names of the columns to show, with commas between them. */
  readonly columns?: string
  readonly offset?: number
  readonly limit?: number
  /** In characters. */
  readonly budget: number
  /** The column that the rows were ranked by; it is shown first. */
  readonly rankedBy?: number
}

/**
 * Lists rows in a table that keeps to its budget: columns are left out first and rows after that, and notes tell
 * which.
 */
export const listRows = (table: LoadedTable, rows: readonly Row[], options: ListingOptions): string => {
  const { columns } = table
  const { budget, rankedBy } = options
  const { requested, unknown } = requestedColumns(columns, options.columns)
  const identical = (requested.length > 0 ? [] : identicalColumns(table, rows)).filter(
    (column) => column !== rankedBy,
  )
  const chosen =
    requested.length > 0 ? requested : [...columns.keys()].filter((column) => !identical.includes(column))
  const all = rankedBy === undefined ? chosen : [rankedBy, ...chosen.filter((column) => column !== rankedBy)]
  const offset = wholeNumber(options.offset)
  const page = rows.slice(offset, offset + Math.min(wholeNumber(options.limit) || MOST_LISTED, MOST_LISTED))
  const nameOf = (column: number): string => columns[column] ?? ''

  const notesFor = (shownColumns: number, shownRows: number): string[] => {
    const notes: string[] = []
    if (identical.length > 0) {
      const shared = sharedValues(identical, rows[0] ?? [], nameOf)
      notes.push(`Identical in all ${rows.length} matching rows (not repeated above): ${shared}.`)
    }
    if (unknown.length > 0)
      notes.push(`Ignored unknown column(s): ${unknown.join(', ')}. Available: ${columns.join(', ')}.`)
    const omitted = all.slice(shownColumns).map(nameOf)
    const last = offset + shownRows
    const isPartial = offset > 0 || last < rows.length
    if (omitted.length > 0) {
      const names = omitted.slice(0, MOST_NAMED).join(', ')
      const more = omitted.length > MOST_NAMED ? ` and ${omitted.length - MOST_NAMED} more` : ''
      const advice = 'rerun with columns="<names>" to see the omitted fields.'
      notes.push(
        `${omitted.length} column(s) omitted to fit: ${names}${more}. ${isPartial ? 'R' : 'Every matching row is still listed — r'}${advice.slice(1)}`,
      )
    }
    if (isPartial) {
      const more =
        rankedBy === undefined
          ? `Rerun with offset=${last} for the next page, or narrow the filter.`
          : 'Rerun with fewer columns.'
      notes.push(
        `${PARTIAL_LISTING_MARKER} ${offset + 1}-${last} OF ${rows.length}. ${Math.max(0, rows.length - last)} row(s) are NOT listed above — do not describe this as the complete set. ${more}`,
      )
    }
    return notes.map(withoutBreaks)
  }

  const listing = (shownColumns: number, shownRows: number) => {
    const shown = all.slice(0, shownColumns)
    const body = renderTable(
      ['#', ...shown.map(nameOf)],
      page
        .slice(0, shownRows)
        .map((row, index) => [`${offset + index + 1}`, ...shown.map((column) => shownValue(row, column))]),
    )
    const notes = notesFor(shownColumns, shownRows).join('\n')
    return { text: notes ? `${body}\n\n${notes}` : body, size: body.length + notes.length }
  }

  // Four characters for each column in each line can't be saved, so that more columns needn't be tried.
  const mostColumns = Math.floor(budget / (4 * (page.length + 2)))
  let shownColumns = Math.min(all.length, Math.max(LEAST_COLUMNS, mostColumns))
  let shownRows = page.length
  let current = listing(shownColumns, shownRows)
  while (current.size > budget && shownColumns > LEAST_COLUMNS) current = listing(--shownColumns, shownRows)
  while (current.size > budget && shownRows > 1) current = listing(shownColumns, --shownRows)
  return current.text
}
