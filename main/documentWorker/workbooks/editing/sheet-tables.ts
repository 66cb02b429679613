import { changeXml, encodeXml, type OfficePackage, type XmlElement } from '../../packages/index.ts'
import type { NewCell } from '../cell-markup.ts'
import { columnOf } from '../sheet-reader.ts'
import type { Sheet, Workbook } from '../workbook.ts'
import { rangeTo } from './sheet-writer.ts'

/** A part of a sheet that its program treats as a table: it tells of its cells once more. */
export class SheetTable {
  readonly #file: OfficePackage
  readonly #part: string

  constructor(file: OfficePackage, part: string) {
    this.#file = file
    this.#part = part
  }

  get #root(): XmlElement {
    return this.#file.read(this.#part)
  }

  get #range(): string {
    return this.#root.attribute('ref') ?? ''
  }

  /** 0 when it has none. */
  get headerRow(): number {
    return this.#root.attribute('headerRowCount') === '0' ? 0 : Number(/\d+/.exec(this.#range)?.[0])
  }

  /** Its columns must be called as the cells of its header. */
  rename(cells: readonly NewCell[]): void {
    const first = columnOf(this.#range)
    const columns = this.#root.child('tableColumns')?.all('tableColumn') ?? []
    const names = columns.map((column) => column.attribute('name') ?? '')
    const renamed = cells.flatMap(({ column, text }) => {
      const element = columns[column - first]
      if (!element) return []
      names[column - first] = text
      return { element, text }
    })
    if (renamed.length === 0) return
    if (names.includes('') || new Set(names.map((name) => name.toLowerCase())).size < names.length)
      throw new Error('Each column of a table needs a name of its own.')
    const changes = renamed.map(({ element: { source, start, innerStart: end }, text }) => {
      const name = encodeXml(text).replace(/\r?\n/g, '_x000a_')
      const tag = source.slice(start, end)
      return {
        start,
        end,
        xml: tag.replace(/(\sname\s*=\s*)(?:"[^"]*"|'[^']*')/, (_, to) => `${to}"${name}"`),
      }
    })
    this.#file.write(this.#part, changeXml(this.#root.source, changes))
  }

  /** Takes in rows that were written right below it. */
  grow(firstNewRow: number, lastNewRow: number): void {
    const lastRow = Number(/\d+$/.exec(this.#range)?.[0])
    const hasTotals = Number(this.#root.attribute('totalsRowCount')) > 0
    if (lastRow !== firstNewRow - 1 || hasTotals) return
    const [before, after] = [this.#range, rangeTo(this.#range, lastNewRow)]
    this.#file.write(
      this.#part,
      this.#root.source.replaceAll(`ref="${before}"`, () => `ref="${after}"`),
    )
  }
}

export const tablesOf = ({ file }: Workbook, { part }: Sheet): SheetTable[] =>
  file
    .relationships(part)
    .filter(({ kind, target }) => kind === 'table' && file.has(target))
    .map(({ target }) => new SheetTable(file, target))
