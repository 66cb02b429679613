import { setImmediate } from 'node:timers/promises'

/** How deep a value is taken apart: a list, its records, their fields, and the lists and records in these. */
const DEPTH = 5
const LIST_START = '[\n'
const LIST_END = '\n]'
const LINE_FEED = 10
/** Others wait no longer than this, and the piece that is at work. */
const TURN_MS = 2

const isPlainRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype

/**
 * Gives the JSON text of a value piece by piece. The entries of a list stand on lines of their own, so that they can
 * be read one by one. The value must not change meanwhile.
 */
export function* jsonPieces(value: unknown): Generator<string> {
  if (!Array.isArray(value) || value.length === 0) {
    yield* piecesOf(value, DEPTH)
    return
  }
  for (const [index, entry] of value.entries()) {
    yield index === 0 ? LIST_START : ',\n'
    yield* piecesOf(entry, DEPTH - 1)
  }
  yield LIST_END
}

function* piecesOf(value: unknown, depth: number): Generator<string> {
  if (depth > 0 && Array.isArray(value)) {
    yield '['
    for (const [index, entry] of value.entries()) {
      if (index > 0) yield ','
      yield* piecesOf(entry, depth - 1)
    }
    yield ']'
  } else if (depth > 0 && isPlainRecord(value) && typeof value.toJSON !== 'function') {
    let separator = '{'
    for (const [name, field] of Object.entries(value)) {
      if (field === undefined || typeof field === 'function' || typeof field === 'symbol') continue
      yield `${separator}${JSON.stringify(name)}:`
      yield* piecesOf(field, depth - 1)
      separator = ','
    }
    yield separator === '{' ? '{}' : '}'
  } else yield JSON.stringify(value) ?? 'null'
}

/** Parses JSON text, a list that `jsonPieces` wrote entry by entry. */
export const parseInPieces = async (text: Buffer): Promise<unknown> => {
  if (text.toString('latin1', 0, LIST_START.length) !== LIST_START) return JSON.parse(text.toString())
  const turns = new Turns()
  const list: unknown[] = []
  let start = LIST_START.length
  try {
    for (let end = text.indexOf(LINE_FEED, start); end !== -1; end = text.indexOf(LINE_FEED, start)) {
      const isLast = end === text.length - LIST_END.length
      list.push(JSON.parse(text.toString('utf8', start, isLast ? end : end - 1)))
      start = end + 1
      await turns.give()
    }
    if (text.toString('utf8', start) === ']') return list
  } catch {
    // Somebody else broke its lines elsewhere.
  }
  return JSON.parse(text.toString())
}

/** Lets the rest of the process have its turn during long work. */
export class Turns {
  #began = performance.now()

  async give(): Promise<void> {
    if (performance.now() - this.#began < TURN_MS) return
    await setImmediate()
    this.#began = performance.now()
  }
}
