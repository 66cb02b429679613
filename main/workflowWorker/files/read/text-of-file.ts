import { open } from 'node:fs/promises'
import { decodeText } from '#main/node'

/** Between two of them the run can be stopped. */
const PIECE_BYTES = 1024 * 1024

export interface SearchedText {
  readonly path: string
  readonly text: string
  /** The number of its first line in the file. */
  readonly firstLine: number
}

/** Texts that have two bytes for each character begin with such a mark, by which each piece of them is read. */
const lineEnds: Readonly<Record<string, Buffer>> = {
  fffe: Buffer.from([10, 0]),
  feff: Buffer.from([0, 10]),
}

/** Behind the last whole line, or behind everything when there is none. */
const endOfLines = (bytes: Buffer, lineEnd: Buffer): number => {
  let found = bytes.lastIndexOf(lineEnd)
  // It may also lie across two characters.
  while (found > 0 && found % lineEnd.length > 0) found = bytes.lastIndexOf(lineEnd, found - 1)
  return found < 0 ? bytes.length : found + lineEnd.length
}

/** A large text in pieces that end with a line. A line that is longer than a piece falls apart. */
export async function* textOfFile(path: string, signal: AbortSignal): AsyncGenerator<SearchedText> {
  const file = await open(path)
  try {
    const { buffer: start } = await file.read(Buffer.alloc(2), 0, 2, 0)
    const wideLineEnd = lineEnds[start.toString('hex')]
    const mark = wideLineEnd ? start : Buffer.alloc(0)
    const lineEnd = wideLineEnd ?? Buffer.from([10])
    let position = mark.length
    let rest = Buffer.alloc(0)
    let firstLine = 1
    for (;;) {
      signal.throwIfAborted()
      const { buffer, bytesRead } = await file.read(Buffer.alloc(PIECE_BYTES), 0, PIECE_BYTES, position)
      position += bytesRead
      const bytes = Buffer.concat([rest, buffer.subarray(0, bytesRead)])
      if (bytes.length === 0) return
      const isLast = bytesRead === 0
      const end = isLast ? bytes.length : endOfLines(bytes, lineEnd)
      const text = decodeText(Buffer.concat([mark, bytes.subarray(0, end)]))
      // The rest of a program or a picture is no text either.
      if (text === null) return
      yield { path, text: text.replace(/\n$/, ''), firstLine }
      firstLine += text.split('\n').length - 1
      rest = bytes.subarray(end)
      if (isLast) return
    }
  } finally {
    await file.close()
  }
}
