import type { DocumentText } from './document-text.ts'

export interface Found {
  readonly start: number
  readonly end: number
  /** As it was found, which is what a new text is compared with. */
  readonly text: string
  /** Where a part of that text stands in the document. */
  readonly placeOf: (from: number, to: number) => { readonly start: number; readonly end: number }
}

const placesOf = (text: string, wanted: string, fits = (_start: number): boolean => true): number[] => {
  const found: number[] = []
  for (let at = text.indexOf(wanted); at >= 0; ) {
    const isFound = fits(at)
    if (isFound) found.push(at)
    at = text.indexOf(wanted, at + (isFound ? wanted.length : 1))
  }
  return found
}

const BREAK = /\s+/g

/** As it would be typed: without accents apart from their letters, double forms, curved quotes and different blanks. */
const usual = (text: string): string =>
  text
    .normalize('NFKC')
    .replace(BREAK, ' ')
    .replace(/[\u2018-\u201b]/g, "'")
    .replace(/[\u201c-\u201f]/g, '"')
    .replace(/[\u2010-\u2015\u2212]/g, '-')

/** A character with the accents that follow it. */
const letters = /[^\p{M}\uff9e\uff9f][\p{M}\uff9e\uff9f]*|[\p{M}\uff9e\uff9f]+/gsu

/**
 * Where a text stands. When it doesn't stand there as it is, it is looked for without the signs of Markdown, and
 * however the document writes its characters.
 */
export const findText = (document: Pick<DocumentText, 'markdown' | 'pieces'>, wanted: string): Found[] => {
  const escapes = new Set(
    document.pieces.flatMap(({ source, text, start }) => (!source && text === '\\' ? [start + 1] : [])),
  )
  // A backslash and the sign behind it are one character of the document.
  const places = placesOf(
    document.markdown,
    wanted,
    (start) => !escapes.has(start) && !escapes.has(start + wanted.length),
  )
  if (places.length > 0 || !wanted.trim())
    return places.map((start) => ({
      start,
      end: start + wanted.length,
      text: wanted,
      placeOf: (from, to) => ({ start: start + from, end: start + to }),
    }))
  const text: string[] = []
  const [starts, ends]: [number[], number[]] = [[], []]
  const add = (characters: string, start: number, end: number) => {
    if (characters === ' ' && text.at(-1) === ' ') {
      ends[ends.length - 1] = end
      return
    }
    for (const unit of characters.split('')) {
      text.push(unit)
      starts.push(start)
      ends.push(end)
    }
  }
  const breaks: number[] = []
  let [block, end] = [0, 0]
  // A backslash goes with its character.
  let isEscaped = false
  for (const piece of document.pieces) {
    if (piece.block !== block) {
      add(' ', end, piece.start)
      breaks.push(text.length - 1)
    }
    block = piece.block
    if (piece.source || piece.lock || !piece.text.trim())
      for (const match of piece.text.matchAll(letters))
        add(
          usual(match[0]),
          match.index === 0 && isEscaped ? piece.start - 1 : piece.start + match.index,
          piece.start + match.index + match[0].length,
        )
    isEscaped = !piece.source && piece.text === '\\'
    end = piece.start + piece.text.length
  }
  const whole = text.join('')
  for (const at of breaks) text[at] = '\n'
  // Two paragraphs would become one if the blank between them was taken for one that stands within another.
  const texts = wanted.includes('\n') ? [whole] : [text.join(''), whole]
  const typings = [usual(wanted), usual(wanted).trim()]
  const match = texts
    .flatMap((searched) => typings.map((typed) => ({ searched, typed })))
    .find(({ searched, typed }) => searched.includes(typed))
  if (!match) return []
  const { searched, typed } = match
  return placesOf(searched, typed).map((first) => {
    const placeOf = (from: number, to: number) => {
      const start = starts[first + from] ?? ends[first + from - 1] ?? 0
      return { start, end: to > from ? (ends[first + to - 1] ?? start) : start }
    }
    return { ...placeOf(0, typed.length), text: typed, placeOf }
  })
}

/** The same in a text that stands by itself. */
export const findTextIn = (markdown: string, wanted: string): Found[] =>
  findText({ markdown, pieces: [{ text: markdown, start: 0, block: 0, lock: 'no element' }] }, wanted)
