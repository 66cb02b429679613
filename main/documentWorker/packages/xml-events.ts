import { Parser } from 'htmlparser2'

/**
 * What is told of an element while a text is read. Names come without their prefix. Sheets may have millions of
 * cells, for which the tree that `parseXml` makes would take too much memory.
 */
export interface XmlReader {
  open?(name: string, attributes: Readonly<Record<string, string>>, place: XmlPlace): void
  text?(text: string): void
  close?(name: string, place: XmlPlace): void
}

/** Where a tag stands in the text: from its first character to the one after its last. */
export interface XmlPlace {
  readonly start: number
  readonly end: number
  /** As it is written there, such as "x:row". */
  readonly tag: string
}

/** Nobody writes such files, and the deeper one is the longer each tag takes. */
const MAX_DEPTH = 500

const PIECE_BYTES = 256 * 1024

const parserFor = (reader: XmlReader): Parser => {
  const placeOf = (tag: string): XmlPlace => ({ tag, start: parser.startIndex, end: parser.endIndex + 1 })
  let depth = 0
  const parser = new Parser(
    {
      onopentag: (tag, attributes) => {
        if (++depth > MAX_DEPTH) throw new Error('The file is nested too deeply.')
        reader.open?.(tag.slice(tag.indexOf(':') + 1), attributes, placeOf(tag))
      },
      ontext: (text) => reader.text?.(text),
      onclosetag: (tag) => {
        depth--
        reader.close?.(tag.slice(tag.indexOf(':') + 1), placeOf(tag))
      },
    },
    { xmlMode: true },
  )
  return parser
}

/** Reads a whole text, in which the places are then known. */
export const readXml = (xml: string, reader: XmlReader): void => parserFor(reader).end(xml)

/** Reads a text piece by piece, until `isDone` says that the rest doesn't matter. */
export const readXmlBytes = (bytes: Uint8Array, reader: XmlReader, isDone = () => false): void => {
  const decoder = new TextDecoder()
  const parser = parserFor(reader)
  for (let start = 0; start < bytes.length && !isDone(); start += PIECE_BYTES)
    parser.write(decoder.decode(bytes.subarray(start, start + PIECE_BYTES), { stream: true }))
}
