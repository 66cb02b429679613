import { splitRow } from '../../documents/markdown/index.ts'
import type { TextReplacement } from '../../protocol.ts'
import { tableLine, withoutBreaks } from '../../tables/render.ts'
import { likeAbove, type NewCell, replaceInMarkup } from '../cell-markup.ts'
import { type Cell, readSheetText, type SheetRow } from '../sheet-reader.ts'
import type { Sheet, Workbook } from '../workbook.ts'
import { shownText } from '../xlsx-to-markdown.ts'
import { tablesOf } from './sheet-tables.ts'
import { writeCells } from './sheet-writer.ts'

/** More cells would take too much memory to look at all of them at once. */
const MOST_CELLS = 5_000_000

/** A sheet that is going to be changed. */
export interface OpenSheet {
  readonly sheet: Sheet
  readonly xml: string
  readonly rows: readonly SheetRow[]
  /** Up to the last column with something in it. */
  readonly width: number
}

export const isFilled = ({ cells }: SheetRow): boolean => cells.some(({ text }) => text)

export const openSheet = (workbook: Workbook, sheet: Sheet): OpenSheet => {
  const xml = new TextDecoder().decode(workbook.file.bytesOf(sheet.part))
  const rows: SheetRow[] = []
  let width = 0
  readSheetText(workbook, xml, {
    row: (row) => {
      rows.push(row)
      for (const { column, text } of row.cells) if (text) width = Math.max(width, column)
    },
  })
  if (rows.filter(isFilled).length * width > MOST_CELLS)
    throw new Error('This workbook is too large to be changed here.')
  return { sheet, xml, rows, width }
}

/** The rows of a sheet as the model reads them. */
const linesOf = ({ rows, width }: OpenSheet) =>
  rows.filter(isFilled).map((row) => {
    const cells = new Map(row.cells.map((cell) => [cell.column, cell]))
    const texts = Array.from({ length: width }, (_, index) => {
      const cell = cells.get(index + 1)
      return cell ? shownText(cell) : ''
    })
    return { row, cells, text: tableLine(texts) }
  })

/** What a cell comes to when a text in it is replaced, with the formats of its parts where they can be kept. */
const changedCell = (
  { texts }: Workbook,
  cell: Cell | undefined,
  cellLike: Omit<NewCell, 'markup'>,
  { find, replace }: TextReplacement,
): NewCell => {
  if (cell?.kind !== 'text' || !cell.text) return cellLike
  if (cell.sharedText !== undefined) {
    const { text, markup } = replaceInMarkup(texts.markupOf(cell.sharedText), find, replace)
    if (text && withoutBreaks(text).trim() === cellLike.text) return { ...cellLike, text, markup }
  }
  // Several lines in a cell are shown as one.
  const text = cell.text.replaceAll(find, () => replace)
  return withoutBreaks(text).trim() === cellLike.text ? { ...cellLike, text } : cellLike
}

const wouldChangeRows = () =>
  new Error('This would add or remove rows or columns, and only the texts of cells can be replaced.')

/** The cells that differ once a text in the lines of a sheet was replaced, by the numbers of their rows. */
const changedCells = (
  workbook: Workbook,
  lines: ReturnType<typeof linesOf>,
  changed: readonly string[],
  change: TextReplacement,
): Map<number, readonly NewCell[]> => {
  if (changed.length !== lines.length) throw wouldChangeRows()
  const cells = new Map<number, readonly NewCell[]>()
  /** The last value of each column that is no text: a cell without any gets one of its kind. */
  const above = new Map<number, Cell>()
  for (const [at, { row, cells: existing, text: line }] of lines.entries()) {
    for (const cell of row.cells) if (cell.text && cell.kind !== 'text') above.set(cell.column, cell)
    if (changed[at] === line) continue
    const [before, after] = [splitRow(line), splitRow(changed[at] ?? '')]
    if (after.length !== before.length) throw wouldChangeRows()
    const different = after.flatMap((text, index) => {
      if (text === before[index]) return []
      const column = index + 1
      const cell = existing.get(column)
      const like = cell?.text ? cell : (likeAbove(above.get(column)) ?? cell)
      return changedCell(workbook, cell, { column, text, like }, change)
    })
    cells.set(row.number, different)
  }
  return cells
}

/** Replaces a text in the cells that hold it, and says how often it is there. */
export const replaceInWorkbook = (workbook: Workbook, change: TextReplacement): number => {
  const sheets = workbook.sheets.map((sheet) => {
    const open = openSheet(workbook, sheet)
    const lines = linesOf(open)
    const text = lines.map((line) => line.text).join('\n')
    return { open, lines, pieces: text.split(change.find) }
  })
  const count = sheets.reduce((sum, { pieces }) => sum + pieces.length - 1, 0)
  if (count > 1 && !change.isEvery) return count
  for (const { open, lines, pieces } of sheets.filter((sheet) => sheet.pieces.length > 1)) {
    const cells = changedCells(workbook, lines, pieces.join(change.replace).split('\n'), change)
    for (const table of tablesOf(workbook, open.sheet)) table.rename(cells.get(table.headerRow) ?? [])
    workbook.file.write(open.sheet.part, writeCells({ ...open, is1904: workbook.is1904 }, cells))
  }
  return count
}
