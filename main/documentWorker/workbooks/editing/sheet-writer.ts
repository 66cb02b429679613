import { cellMarkup, type NewCell } from '../cell-markup.ts'
import { columnName, type SheetRow } from '../sheet-reader.ts'

/** The cells to write, by the numbers of their rows. */
export type NewCells = ReadonlyMap<number, readonly NewCell[]>

interface SheetText {
  readonly xml: string
  readonly rows: readonly SheetRow[]
  readonly is1904: boolean
}

/** Puts cells into the text of a sheet. Everything else in it stays as it is written. */
export const writeCells = ({ xml, rows, is1904 }: SheetText, cells: NewCells): string => {
  const data = /<((?:[\w-]+:)?)sheetData\b[^>]*?(\/?)>/.exec(xml)
  if (!data) throw new Error('This sheet has no rows that could be changed.')
  const [tag, prefix = '', isClosed] = data
  const markup = (cell: NewCell, row: number) => cellMarkup(cell, row, { prefix, is1904 })
  const newRow = (row: number) => {
    const inOrder = (cells.get(row) ?? []).toSorted((one, other) => one.column - other.column)
    return `<${prefix}row r="${row}">${inOrder.map((cell) => markup(cell, row)).join('')}</${prefix}row>`
  }

  const pieces: string[] = []
  let done = data.index + tag.length
  pieces.push(isClosed ? `${xml.slice(0, done - 2)}>` : xml.slice(0, done))
  const waiting = [...cells.keys()].sort((one, other) => one - other)
  for (const row of rows) {
    while (waiting[0] !== undefined && waiting[0] < row.number) {
      pieces.push(xml.slice(done, row.place.start), newRow(waiting.shift() ?? 0))
      done = row.place.start
    }
    if (waiting[0] !== row.number) continue
    waiting.shift()
    pieces.push(xml.slice(done, row.place.start), changedRow(xml, row, cells.get(row.number) ?? [], markup))
    done = row.place.end
  }
  if (waiting.length > 0) {
    const end = rows.at(-1)?.place.end ?? done
    pieces.push(xml.slice(done, end), ...waiting.map(newRow), isClosed ? `</${prefix}sheetData>` : '')
    done = end
  }
  return `${pieces.join('')}${xml.slice(done)}`
}

const changedRow = (
  xml: string,
  { number, cells: existing, place, inside }: SheetRow,
  cells: readonly NewCell[],
  markup: (cell: NewCell, row: number) => string,
): string => {
  // It may tell how far its cells reach, which needn't be so any more.
  const tag = xml
    .slice(place.start, inside)
    .replace(/\sspans="[^"]*"/, '')
    .replace(/\/>$/, '>')
  const name = /^<([^\s/>]+)/.exec(tag)?.[1]
  const kept = existing.filter(({ column }) => !cells.some((cell) => cell.column === column))
  const all = [
    ...kept.map(({ column, place: { start, end } }) => ({ column, text: xml.slice(start, end) })),
    ...cells.map((cell) => ({ column: cell.column, text: markup(cell, number) })),
  ].sort((one, other) => one.column - other.column)
  return `${tag}${all.map(({ text }) => text).join('')}</${name}>`
}

/** "A1:C10", as sheets and the tables in them tell how far they reach. */
export const rangeTo = (range: string, lastRow: number, lastColumn = 0): string => {
  const [, from = 'A1', column = 'A'] = /^([A-Z]+\d+)(?::([A-Z]+)\d+)?$/.exec(range) ?? []
  return `${from}:${lastColumn > 0 ? columnName(lastColumn) : column}${lastRow}`
}
