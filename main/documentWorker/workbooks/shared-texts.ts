import { readXml } from '../packages/index.ts'

/** Texts that cells refer to by their numbers. */
export interface SharedTexts {
  readonly texts: readonly string[]
  /** The text with the formats of its parts, as the workbook holds it. */
  markupOf(index: number): string
}

/** A character that can't stand in such a file is written as its number. */
export const decodeEscapes = (text: string): string =>
  text.includes('_x')
    ? text.replace(/_x([\dA-F]{4})_/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)))
    : text

/** Gathers the text of an element that may consist of parts with formats of their own. */
export class RichText {
  text = ''
  #isText = false
  /** How the characters are pronounced, which is shown in small above them. */
  #isPhonetic = false

  open(name: string): void {
    if (name === 't') this.#isText = true
    if (name === 'rPh') this.#isPhonetic = true
  }

  add(text: string): void {
    if (this.#isText && !this.#isPhonetic) this.text += text
  }

  close(name: string): void {
    if (name === 't') this.#isText = false
    if (name === 'rPh') this.#isPhonetic = false
  }

  take(): string {
    const text = decodeEscapes(this.text)
    this.text = ''
    return text
  }
}

export const readSharedTexts = (bytes: Uint8Array): SharedTexts => {
  const xml = new TextDecoder().decode(bytes)
  const texts: string[] = []
  const places: number[] = []
  const rich = new RichText()
  readXml(xml, {
    open: (name, _, { end }) => {
      if (name === 'si') places.push(end)
      else rich.open(name)
    },
    text: (text) => rich.add(text),
    close: (name, { start }) => {
      rich.close(name)
      if (name !== 'si') return
      places.push(start)
      texts.push(rich.take())
    },
  })
  return { texts, markupOf: (index) => xml.slice(places[2 * index], places[2 * index + 1]) }
}
