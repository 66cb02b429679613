import { open } from 'node:fs/promises'
import { decodeText } from '#main/node'

/** Between two of them the run can be stopped. */
const PIECE_BYTES = 1024 * 1024
const LINE_FEED = 10

export interface SearchedText {
  readonly path: string
  readonly text: string
  /** The number of its first line in the file. */
  readonly firstLine: number
}

/** A large text in pieces that end with a line. A line that is longer than a piece falls apart. */
export async function* textOfFile(path: string, signal: AbortSignal): AsyncGenerator<SearchedText> {
  const file = await open(path)
  try {
    let rest = Buffer.alloc(0)
    let firstLine = 1
    for (;;) {
      signal.throwIfAborted()
      const { buffer, bytesRead } = await file.read(Buffer.alloc(PIECE_BYTES), 0, PIECE_BYTES)
      const bytes = Buffer.concat([rest, buffer.subarray(0, bytesRead)])
      if (bytes.length === 0) return
      const isLast = bytesRead === 0
      const end = isLast ? bytes.length : bytes.lastIndexOf(LINE_FEED) + 1 || bytes.length
      const text = decodeText(bytes.subarray(0, end))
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
