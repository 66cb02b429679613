import { readXml, readXmlBytes, type XmlPlace, type XmlReader } from '../packages/index.ts'
import { dateOfSerial, decimalText, type NumberKind, timeOfSerial } from './formats.ts'
import { RichText } from './shared-texts.ts'
import type { Sheet, Workbook } from './workbook.ts'

export interface Cell {
  /** Counted from 1, as rows are. */
  readonly column: number
  /** The text that people see in it, also that of a formula's result; empty for an error. */
  readonly text: string
  readonly kind: NumberKind | 'text' | 'boolean' | 'error'
  /** As it is written, before its format makes a date of it. */
  readonly number?: number
  /** Its formula, which may stand in another cell. */
  readonly formula?: string
  /** The number of its text among those that cells share. */
  readonly sharedText?: number
  readonly attributes: Readonly<Record<string, string>>
  /** Where it is written. */
  readonly place: Pick<XmlPlace, 'start' | 'end'>
}

export interface SheetRow {
  /** Counted from 1. */
  readonly number: number
  readonly cells: readonly Cell[]
  readonly place: Pick<XmlPlace, 'start' | 'end'>
  /** Where its first tag ends. */
  readonly inside: number
}

interface SheetReader {
  /** For each row that is written, in their order. Returns true to read no further. */
  row(row: SheetRow): unknown
  /** For each element ahead of the rows and behind them. */
  open?: XmlReader['open']
}

/** "BC12" is column 55. */
export const columnOf = (reference: string): number => {
  let column = 0
  for (const letter of /^[A-Z]+/.exec(reference)?.[0] ?? '') column = 26 * column + letter.charCodeAt(0) - 64
  return column
}

export const columnName = (column: number): string =>
  column > 26
    ? `${columnName(Math.floor((column - 1) / 26))}${columnName(((column - 1) % 26) + 1)}`
    : String.fromCharCode(64 + column)

type Value = Pick<Cell, 'text' | 'kind' | 'number'>

const readValue = (workbook: Workbook, type: string, style: string, value: string): Value => {
  switch (type) {
    case 's':
      return { kind: 'text', text: workbook.texts.texts[Number(value)] ?? '' }
    case 'b':
      return { kind: 'boolean', text: value === '1' || value === 'true' ? 'true' : 'false' }
    case 'e':
      return { kind: 'error', text: '' }
    case 'd':
      return { kind: 'date', text: value.slice(0, 10) }
    case 'n':
      return readNumberValue(workbook, style, value)
    default:
      return { kind: 'text', text: value }
  }
}

const readNumberValue = (workbook: Workbook, style: string, value: string): Value => {
  const number = Number(value)
  if (!value.trim() || Number.isNaN(number)) return { kind: 'text', text: value }
  const kind = workbook.numberFormats[Number(style)]?.kind ?? 'number'
  if (kind === 'time') return { kind, number, text: timeOfSerial(number) }
  const date = kind === 'date' ? dateOfSerial(number, workbook.is1904) : null
  if (date !== null) return { kind, number, text: date }
  return { kind: kind === 'date' ? 'number' : kind, number, text: decimalText(number) }
}

/** Puts rows together from what is told of the elements. */
class RowGatherer implements XmlReader {
  isDone = false
  /** Behind its cells a sheet may tell of buttons and the like, whose places are rows and columns by name too. */
  #isInData = false
  readonly #workbook: Workbook
  readonly #reader: SheetReader
  readonly #rich = new RichText()
  #row = { number: 0, start: 0, inside: 0 }
  #cells: Cell[] = []
  #column = 0
  #attributes: Readonly<Record<string, string>> = {}
  #cellStart = 0
  #value = ''
  #formula: string | undefined
  #inside: 'v' | 'f' | null = null

  constructor(workbook: Workbook, reader: SheetReader) {
    this.#workbook = workbook
    this.#reader = reader
  }

  open(name: string, attributes: Readonly<Record<string, string>>, place: XmlPlace): void {
    if (name === 'sheetData') this.#isInData = true
    else if (!this.#isInData) this.#reader.open?.(name, attributes, place)
    else if (name === 'row') {
      const number = Number(attributes.r) || this.#row.number + 1
      this.#row = { number, start: place.start, inside: place.end }
      this.#cells = []
      this.#column = 0
    } else if (name === 'c') {
      this.#column = columnOf(attributes.r ?? '') || this.#column + 1
      this.#attributes = attributes
      this.#cellStart = place.start
      this.#value = ''
      this.#formula = undefined
    } else if (name === 'v' || name === 'f') {
      this.#inside = name
      if (name === 'f') this.#formula = ''
    } else this.#rich.open(name)
  }

  text(text: string): void {
    if (this.#inside === 'v') this.#value += text
    else if (this.#inside === 'f') this.#formula += text
    else this.#rich.add(text)
  }

  close(name: string, { end }: XmlPlace): void {
    if (name === 'sheetData') this.#isInData = false
    if (!this.#isInData) return
    this.#rich.close(name)
    if (name === 'v' || name === 'f') this.#inside = null
    if (name === 'c') this.#addCell(end)
    if (name !== 'row' || this.isDone) return
    const { number, start, inside } = this.#row
    this.isDone = this.#reader.row({ number, inside, cells: this.#cells, place: { start, end } }) === true
  }

  #addCell(end: number): void {
    const { t: type = 'n', s: style = '0' } = this.#attributes
    const isInline = type === 'inlineStr'
    const value = isInline ? this.#rich.take() : this.#value
    const isEmpty = !value && !isInline
    this.#cells.push({
      column: this.#column,
      ...(isEmpty ? { kind: 'text', text: '' } : readValue(this.#workbook, type, style, value)),
      ...(this.#formula !== undefined && { formula: this.#formula }),
      ...(type === 's' && { sharedText: Number(value) }),
      attributes: this.#attributes,
      place: { start: this.#cellStart, end },
    })
  }
}

/** Reads a sheet from its first row on. */
export const readSheet = (workbook: Workbook, { part }: Sheet, reader: SheetReader): void => {
  const gatherer = new RowGatherer(workbook, reader)
  readXmlBytes(workbook.file.bytesOf(part), gatherer, () => gatherer.isDone)
}

/** The same for a sheet that is to be changed: the places are those in the text. */
export const readSheetText = (workbook: Workbook, xml: string, reader: SheetReader): void =>
  readXml(xml, new RowGatherer(workbook, reader))
