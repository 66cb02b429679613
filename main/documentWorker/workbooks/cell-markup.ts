import { encodeXml, readXml } from '../packages/index.ts'
import { serialOfDate } from './formats.ts'
import { RichText } from './shared-texts.ts'
import { type Cell, columnName } from './sheet-reader.ts'

/** No cell holds more, and a workbook with a longer text counts as damaged. */
const LONGEST_TEXT = 32_767

const plainNumber = /^-?(?:0|[1-9]\d{0,14})(?:\.\d+)?$/
const groupedNumber = /^-?\d{1,3}(?:,\d{3})+(?:\.\d+)?$/

/** A text as it stands in a workbook; what looks like the number of a character there is kept from being one. */
export const textMarkup = (text: string, prefix = ''): string => {
  const written = text.slice(0, LONGEST_TEXT).replace(/_(?=x[\dA-F]{4}_)/gi, '_x005F_')
  return `<${prefix}t xml:space="preserve">${encodeXml(written)}</${prefix}t>`
}

const timeSerial = (text: string): number | null => {
  const [, hours, minutes, seconds = '0'] = /^(\d+):(\d\d)(?::(\d\d))?$/.exec(text) ?? []
  return hours ? (Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)) / 86_400 : null
}

/** The number to write for a text, in a cell that is like another one; null for a text. */
const numberFor = (text: string, like: Cell | undefined, is1904: boolean): number | null => {
  if (like?.kind === 'date') {
    const day = serialOfDate(text, is1904)
    // The time of the day isn't shown, and stays.
    return day === null ? null : day + ((like.number ?? 0) % 1)
  }
  if (like?.kind === 'time') return timeSerial(text)
  // It is shown in hundredths, and held as a part of one.
  if (like?.kind === 'percent' && text.endsWith('%') && plainNumber.test(text.slice(0, -1)))
    return Number((Number(text.slice(0, -1)) / 100).toPrecision(15))
  const isNumber = like?.kind === 'number' || like?.kind === 'percent'
  if (isNumber && groupedNumber.test(text)) return Number(text.replaceAll(',', ''))
  return (isNumber || !like?.text) && plainNumber.test(text) ? Number(text) : null
}

/** An empty cell takes on the kind and look of another one, and nothing of its value. */
export const likeAbove = (cell: Cell | undefined): Cell | undefined => cell && { ...cell, number: undefined }

export interface NewCell {
  readonly column: number
  readonly text: string
  /** It becomes of the same kind as this one, with the same look. */
  readonly like?: Cell
  /** The text with the formats of its parts. */
  readonly markup?: string
}

/** `prefix` is what stands before the names of elements in this file. */
export const cellMarkup = (
  { column, text, like, markup }: NewCell,
  row: number,
  { prefix, is1904 }: { readonly prefix: string; readonly is1904: boolean },
): string => {
  const { t: _type, r: _place, ...kept } = like?.attributes ?? {}
  const attributes = Object.entries({ r: `${columnName(column)}${row}`, ...kept })
    .map(([name, value]) => ` ${name}="${encodeXml(value)}"`)
    .join('')
  const element = (type: string, inside: string) => `<${prefix}c${attributes}${type}>${inside}</${prefix}c>`
  const value = (type: string, content: number) => element(type, `<${prefix}v>${content}</${prefix}v>`)
  if (!text) return `<${prefix}c${attributes}/>`
  if (like?.kind === 'boolean' && /^(?:true|false)$/i.test(text))
    return value(' t="b"', text.toLowerCase() === 'true' ? 1 : 0)
  const number = markup ? null : numberFor(text, like, is1904)
  return number === null
    ? element(' t="inlineStr"', `<${prefix}is>${markup ?? textMarkup(text, prefix)}</${prefix}is>`)
    : value('', number)
}

/** Replaces a text within the parts of another one, which keep their formats. */
export const replaceInMarkup = (markup: string, find: string, replacement: string) => {
  const whole = `<si>${markup}</si>`
  const pieces: string[] = []
  const rich = new RichText()
  let text = ''
  let done = '<si>'.length
  let start = 0
  readXml(whole, {
    open: (name, _, place) => {
      rich.open(name)
      if (name === 't') start = place.start
    },
    text: (part) => rich.add(part),
    close: (name, { tag, end }) => {
      rich.close(name)
      const part = rich.take()
      if (name !== 't' || !part) return
      const changed = part.replaceAll(find, () => replacement)
      text += changed
      pieces.push(whole.slice(done, start), textMarkup(changed, tag.slice(0, -1)))
      done = end
    },
  })
  return { text, markup: `${pieces.join('')}${whole.slice(done, -'</si>'.length)}` }
}
