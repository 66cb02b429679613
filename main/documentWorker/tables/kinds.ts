import type { Row } from './row.ts'
import { isDay, isMissing, readNumber } from './values.ts'

/** No spreadsheet has more. */
export const MOST_COLUMNS = 16_384

type Kind = 'number' | 'date' | 'text'

export interface Cell {
  readonly text: string
  readonly kind: Kind
}

export const readCell = (cell: string): Cell | undefined => {
  const text = cell.trim()
  if (isMissing(text)) return undefined
  return { text, kind: isDay(text) ? 'date' : readNumber(text) === null ? 'text' : 'number' }
}

/** Numbers or dates, where at least half of the cells are some. */
export const valuesIn = (cells: readonly Cell[]): Kind | undefined => {
  const count = (kind: Kind) => cells.filter((cell) => cell.kind === kind).length
  const [numbers, dates] = [count('number'), count('date')]
  const most = Math.max(numbers, dates)
  if (most === 0 || most < count('text')) return undefined
  return numbers < dates ? 'date' : 'number'
}

/** A line with its cells, and `undefined` for each without a value. */
export type Cells = readonly (Cell | undefined)[]

export const readCells = (row: Row): Cells => row.slice(0, MOST_COLUMNS).map(readCell)
