import { firstCharacters } from '#shared/lib'

/** A space is worth a shorter piece, but not one much shorter. */
const LEAST_FILLED = 0.8

/** Cuts a text without sentences, between words if there are any. */
export const forceChunkByCharLimit = (text: string, size: number): string[] => {
  const chunks: string[] = []
  let rest = text
  while (rest.length > size) {
    const space = rest.slice(0, size).lastIndexOf(' ')
    const end = space > size * LEAST_FILLED ? space : firstCharacters(rest, size).length
    chunks.push(rest.slice(0, end).trim())
    rest = rest.slice(end).trim()
  }
  chunks.push(rest)
  return chunks.filter(Boolean)
}

interface Gathering {
  readonly size: number
  /** Stands between two pieces of one chunk. */
  readonly separator: string
  readonly splitLongPiece: (piece: string) => readonly string[]
}

/** Puts as many pieces into each chunk as fit. */
const gather = (pieces: readonly string[], { size, separator, splitLongPiece }: Gathering): string[] => {
  const chunks: string[] = []
  let current = ''
  for (const piece of pieces) {
    const isLong = piece.length > size
    if (isLong || (current && current.length + piece.length > size)) {
      chunks.push(current.trim())
      current = ''
    }
    if (isLong) chunks.push(...splitLongPiece(piece))
    else current += (current && separator) + piece
  }
  chunks.push(current.trim())
  return chunks.filter(Boolean)
}

export const chunkBySentences = (text: string, size: number): string[] => {
  const chunks = gather(text.split(/(?<=[.!?])\s+/), {
    size,
    separator: ' ',
    splitLongPiece: (sentence) => forceChunkByCharLimit(sentence, size),
  })
  return chunks.length > 0 ? chunks : [firstCharacters(text, size)]
}

/** A list or a letter may have no empty lines between its paragraphs. */
const chunkByLines = (text: string, size: number): string[] =>
  gather(text.split(/\r?\n/), {
    size,
    separator: '\n',
    splitLongPiece: (line) => chunkBySentences(line, size),
  })

/**
 * Parts a text into chunks of about this many characters, each a run of whole paragraphs where they are short
 * enough. Nothing but white space gets lost, and no line break within a chunk.
 */
export const chunkByParagraphs = (text: string, size: number): string[] => {
  const chunks = gather(text.split(/\r?\n(?:[^\S\n]*\n)+/), {
    size,
    separator: '\n\n',
    splitLongPiece: (paragraph) => chunkByLines(paragraph, size),
  })
  return chunks.length > 0 ? chunks : [firstCharacters(text, size)]
}

/**
 * Tells what parts each chunk from the next one in the text that they are from: an empty line, a line break, or nothing
 * but perhaps a blank.
 */
export const breaksBetween = (text: string, chunks: readonly string[]): string[] => {
  let at = 0
  return chunks.slice(0, -1).map((chunk) => {
    for (let left = chunk.replace(/\s+/g, '').length; left > 0; at++) if (/\S/.test(text.charAt(at))) left--
    const start = at
    while (/\s/.test(text.charAt(at))) at++
    return '\n'.repeat(Math.min(2, text.slice(start, at).split('\n').length - 1))
  })
}
