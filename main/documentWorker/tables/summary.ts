import { ROUNDED } from './last-row.ts'
import { cellOf, type Row } from './row.ts'
import { readNumber } from './values.ts'

/** More lines are rows. */
const MOST_LINES = 10

/**
 * The lines below the rows of an invoice, such as their sum, taxes and what all that comes to. They begin further right
 * than every row, and lack a number that each row has.
 */
export const summaryOf = (lines: readonly Row[]): readonly Row[] => {
  const start = lines.findLastIndex((line) => cellOf(line, 0)) + 1
  const [rows, below] = [lines.slice(0, start), lines.slice(start)]
  if (below.length === 0 || below.length > MOST_LINES || !rows.every((row) => cellOf(row, 0))) return []
  const numbered = [...(rows[0] ?? []).keys()].filter(
    (column) => column > 0 && rows.every((row) => readNumber(cellOf(row, column)) !== null),
  )
  const lacksNumber = (line: Row) => numbered.some((column) => readNumber(cellOf(line, column)) === null)
  const hasSum = numbered.some((column) => {
    const sum = rows.reduce((one, row) => one + (readNumber(cellOf(row, column)) ?? 0), 0)
    return below.some((line) => Math.abs((readNumber(cellOf(line, column)) ?? Number.NaN) - sum) < ROUNDED)
  })
  return hasSum && below.every(lacksNumber) ? below : []
}
