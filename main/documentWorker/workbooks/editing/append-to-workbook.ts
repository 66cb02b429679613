import { inOneLine, largestOf } from '#shared/lib'
import { parseMarkdown, splitRow } from '../../documents/markdown/index.ts'
import { readDelimited } from '../../tables/delimited.ts'
import { tableLine } from '../../tables/render.ts'
import { likeAbove, type NewCell } from '../cell-markup.ts'
import { cellText, sheetOfTable } from '../markdown-to-xlsx.ts'
import { addSheet } from '../new-workbook.ts'
import type { Cell } from '../sheet-reader.ts'
import { firstSheetOf, type Workbook } from '../workbook.ts'
import { describeSheet } from '../xlsx-to-markdown.ts'
import { isFilled, type OpenSheet, openSheet } from './change-workbook.ts'
import { tablesOf } from './sheet-tables.ts'
import { rangeTo, writeCells } from './sheet-writer.ts'

const HEADER_SEARCH_ROWS = 10

type Row = readonly string[]

const comparable = (text: string): string => inOneLine(text).toLowerCase()

/** The columns with these names, as the model reads them or as they stand in one of the first rows; null when one is missing. */
const columnsFor = (workbook: Workbook, { sheet, rows }: OpenSheet, names: Row): number[] | null => {
  const shown = splitRow(tableLine(describeSheet(workbook, sheet).columns))
  const first = rows.filter(isFilled).slice(0, HEADER_SEARCH_ROWS)
  const headers = [
    shown.map((text, index) => ({ text, column: index + 1 })),
    ...first.map(({ cells }) => cells),
  ]
  for (const header of headers) {
    const columns: number[] = []
    for (const name of names) {
      const isMeant = ({ text, column }: Pick<Cell, 'text' | 'column'>) =>
        comparable(text) === comparable(name) && !columns.includes(column)
      columns.push(header.find(isMeant)?.column ?? 0)
    }
    if (columns.every(Boolean)) return columns
  }
  return null
}

/** Writes rows below the last one of a sheet, in cells like those above them. */
const addRows = (
  workbook: Workbook,
  open: OpenSheet,
  rows: readonly Row[],
  columns: readonly number[],
): void => {
  const filled = open.rows.filter(isFilled)
  const last = filled.at(-1)
  // Below a header alone, new cells would look like headers.
  const above = new Map(filled.length > 1 ? last?.cells.map((cell) => [cell.column, cell]) : [])
  const first = (last?.number ?? 0) + 1
  const cells = new Map(
    rows.map((texts, index): [number, NewCell[]] => [
      first + index,
      columns.map((column, position) => ({
        column,
        text: cellText(texts[position] ?? ''),
        like: likeAbove(above.get(column)),
      })),
    ]),
  )
  const end = first + rows.length - 1
  const xml = writeCells({ ...open, is1904: workbook.is1904 }, cells).replace(
    /(<(?:[\w-]+:)?dimension\s+ref=")([^"]*)"/,
    (_, before: string, range: string) =>
      `${before}${rangeTo(range, end, Math.max(open.width, ...columns))}"`,
  )
  workbook.file.write(open.sheet.part, xml)
  for (const table of tablesOf(workbook, open.sheet)) table.grow(first, end)
}

/** The cells of a line that is written as a row of a table, or with commas between them. */
const cellsOf = (line: string, width: number): Row => {
  if (line.startsWith('|')) return splitRow(line)
  const [fields = []] = readDelimited(line, ',', 1)
  return width > 1 && fields.length === width ? fields.map((field) => field.trim()) : [line]
}

const addLines = (workbook: Workbook, content: string): void => {
  const sheet = firstSheetOf(workbook)
  const lines = content.split(/\r\n?|\n/).flatMap((line) => line.trim() || [])
  if (!sheet || lines.length === 0) return
  const open = openSheet(workbook, sheet)
  const rows = lines.map((line) => cellsOf(line, open.width))
  const width = largestOf(rows.map(({ length }) => length))
  const columns = Array.from({ length: width }, (_, index) => index + 1)
  addRows(workbook, open, rows, columns)
}

/**
 * Adds the rows of each table to the sheet that has its columns, or a sheet for it when there is none. Lines that
 * are no table become rows of the first sheet that people see.
 */
export const addToWorkbook = (workbook: Workbook, content: string): void => {
  const tables = parseMarkdown(content).filter((block) => block.type === 'table')
  if (tables.length === 0) addLines(workbook, content)
  const sheets = [...workbook.sheets]
  for (const table of tables) {
    const found = sheets.some((sheet) => {
      const open = openSheet(workbook, sheet)
      const columns = columnsFor(workbook, open, table.headers)
      if (columns) addRows(workbook, open, table.rows, columns)
      return columns !== null
    })
    if (found) continue
    let number = 1
    while (sheets.some(({ name }) => comparable(name) === `sheet${number}`)) number++
    const name = `Sheet${number}`
    // The workbook's own styles are left as they are.
    const part = addSheet(workbook.file, { ...sheetOfTable(table, name), hasHeader: false })
    sheets.push({ name, part })
  }
}
