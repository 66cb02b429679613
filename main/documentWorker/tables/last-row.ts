import { cellOf, type Row } from './row.ts'
import { isDay, readNumber } from './values.ts'

/** Totals have many names: whether the last row is one tell its numbers, and what else it holds. */

/** How far a sum may be off: the last digit that is shown may be rounded. */
export const ROUNDED = 0.011
/** As many rows come to another one hardly ever by chance, and two only now and then. */
const LEAST_FOR_TOTAL = 3

const numberIn = (row: Row, column: number): number => readNumber(cellOf(row, column)) ?? 0

/** What a name has in common with others of its series, such as "Team 1" and "Team 2", or "A" and "B". */
const seriesOf = (name: string): string => name.replace(/\d+|^\p{L}$/gu, '#')

/** Whether a name goes on from the one above it. */
const isNextTo = (name: string, above: string): boolean => {
  const number = readNumber(name)
  if (number !== null) return above !== '' && number === (readNumber(above) ?? 0) + 1
  return isDay(name) ? isDay(above) : /#/.test(seriesOf(name)) && seriesOf(name) === seriesOf(above)
}

/** Whether it has what no total has: a name that goes on from those above or stands there, or several texts of its own. */
const isPlainRow = (last: Row, others: readonly Row[]): boolean => {
  if (isNextTo(cellOf(last, 0), cellOf(others.at(-1) ?? [], 0))) return true
  const texts = [...last.keys()].filter((column) => {
    const cell = cellOf(last, column)
    return cell && readNumber(cell) === null && !isDay(cell)
  })
  const own = texts.filter((column) => !others.some((row) => cellOf(row, column) === cellOf(last, column)))
  return own.length > 1 || (own.length === 0 && texts[0] === 0)
}

/** How many numbers the row adds up in each of its columns at least; 0 where one of its own is no such sum. */
const countAdded = (last: Row, others: readonly Row[]): number => {
  let fewest = Number.POSITIVE_INFINITY
  for (const column of last.keys()) {
    if (!numberIn(last, column)) continue
    const numbers = others.map((row) => numberIn(row, column)).filter(Boolean)
    const sum = numbers.reduce((one, other) => one + other, 0)
    if (Math.abs(sum - numberIn(last, column)) >= ROUNDED) return 0
    fewest = Math.min(fewest, numbers.length)
  }
  return Number.isFinite(fewest) ? fewest : 0
}

/** Whether the row is what is left of the first total once the others are taken from it, such as a profit. */
const isLeftOf = (last: Row, [first = [], ...others]: readonly Row[]): boolean =>
  others.length > 0 &&
  [...last.keys()].some((column) => {
    const left = others.reduce((sum, row) => sum - numberIn(row, column), numberIn(first, column))
    return numberIn(last, column) !== 0 && Math.abs(left - numberIn(last, column)) < ROUNDED
  })

/** Whether the last row is the total of the others, or what is left of the totals that stand among them. */
export const judgeLastRow = (rows: readonly Row[], totals: readonly Row[]): 'total' | 'perhaps' | 'row' => {
  const [others, last = []] = [rows.slice(0, -1), rows.at(-1)]
  if (isPlainRow(last, others)) return 'row'
  const added = countAdded(last, others)
  const leavesOut = () =>
    [...(others[0] ?? []).keys()].some(
      (column) => !cellOf(last, column) && others.every((row) => cellOf(row, column)),
    )
  // Below the totals of groups, that of all may be called "Worth".
  if (added >= LEAST_FOR_TOTAL && (totals.length > 0 || leavesOut())) return 'total'
  return (added > 0 && others.length > 1) || isLeftOf(last, totals) ? 'perhaps' : 'row'
}
