import { isColumnWord } from './column-words.ts'
import { readCell, readCells, valuesIn } from './kinds.ts'
import { isAlone } from './lone-texts.ts'
import type { Row } from './row.ts'
import { isBetweenDigits } from './values.ts'

/** As many rows tell which columns hold numbers. */
const MEASURED_ROWS = 50
/** Programs write longer tables, and others below them only where files were joined. */
const MOST_BY_HAND = 2000

/** Finds a row that seems to name the columns of another table below the first. */
export const findOtherNames = (
  rows: readonly Row[],
  names: Row,
  afterGap: ReadonlySet<Row>,
): Row | undefined => {
  const measured = rows.slice(0, MEASURED_ROWS).map(readCells)
  /** The columns with numbers or dates. */
  const valued = [...names.keys()].filter((column) =>
    valuesIn(measured.flatMap((cells) => cells[column] ?? [])),
  )
  const hasValues = valued.length > 0
  const isShort = rows.length <= MOST_BY_HAND
  return rows.find((row, index) => {
    if (!isShort && row[0] !== names[0] && !afterGap.has(row)) return false
    if (hasValues && valued.every((column) => isBetweenDigits(row[column] ?? ''))) return false
    const kinds = valued.map((column) => readCell(row[column] ?? '')?.kind)
    // "Lamp, sold out, 12" has a number all the same.
    if (hasValues && (!kinds.includes('text') || kinds.some((kind) => kind && kind !== 'text'))) return false
    const isApart = afterGap.has(row) || (index > 0 && isAlone(rows[index - 1] ?? []))
    const words = row.filter((cell, column) => cell && (cell === names[column] || isColumnWord(cell)))
    return words.length + Number(hasValues) + Number(isApart) > 1
  })
}
