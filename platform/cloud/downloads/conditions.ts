import { createReadStream } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'

/** How downloads fare, for tests of what happens on a bad line. */
export interface DownloadConditions {
  readonly bytesPerSecond?: number
  /** Each connection breaks after so many bytes. */
  readonly breaksAfter?: number
  /** Nothing more comes after so many bytes, and the connection stays. */
  readonly stallsAfter?: number
  /** Every request fails with this status. */
  readonly status?: number
  /** Whoever asks for the rest of a file gets it from its beginning. */
  readonly ignoresRanges?: boolean
}

const PIECE_BYTES = 64 * 1024
const PIECES_PER_SECOND = 10

/** Part of a file, from its first to its last byte, as the conditions let it through. */
export async function* piecesOf(
  path: string,
  [first, last]: readonly [number, number],
  { bytesPerSecond = 0, breaksAfter, stallsAfter }: DownloadConditions,
): AsyncGenerator<Uint8Array> {
  const limit = Math.min(breaksAfter ?? Number.POSITIVE_INFINITY, stallsAfter ?? Number.POSITIVE_INFINITY)
  const end = Math.min(last, first + limit - 1)
  const highWaterMark = bytesPerSecond
    ? Math.min(PIECE_BYTES, Math.ceil(bytesPerSecond / PIECES_PER_SECOND))
    : PIECE_BYTES
  if (end >= first)
    for await (const piece of createReadStream(path, { start: first, end, highWaterMark })) {
      yield piece
      if (bytesPerSecond) await wait((piece.length / bytesPerSecond) * 1000, undefined, { ref: false })
    }
  if (end < last && limit === stallsAfter) await new Promise(() => undefined)
}
