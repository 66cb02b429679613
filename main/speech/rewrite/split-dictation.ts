import { firstCharacters } from '#shared/lib'
import { joinTranscriptSegments } from '#shared/speech'

const sentences = new Intl.Segmenter(undefined, { granularity: 'sentence' })

interface Lengths {
  /** What a part has when all are equally long. */
  readonly even: number
  readonly most: number
}

/** Puts pieces together until each run is as long as the others. */
const gather = (pieces: Iterable<string>, { even, most }: Lengths): string[] => {
  const runs: string[] = []
  let run = ''
  const close = () => {
    if (run) runs.push(run)
    run = ''
  }
  for (const piece of pieces) {
    if (run.length + piece.length > most) close()
    run += piece
    if (run.length >= even) close()
  }
  close()
  return runs
}

/** A word with the space behind it, in slices when it is a long one: some scripts have no spaces. */
function* slicesOf(word: string, length: number): Generator<string> {
  for (let rest = word; rest; ) {
    const slice = firstCharacters(rest, length)
    yield slice
    rest = rest.slice(slice.length)
  }
}

/** Cuts a dictation into parts of about the same length, at the ends of sentences where there are any. */
export const splitDictationParts = (text: string, maxLength: number): string[] => {
  const body = text.trim()
  if (body.length <= maxLength) return body ? [body] : []
  const lengths = { even: body.length / Math.ceil(body.length / maxLength), most: maxLength }
  const pieces = [...sentences.segment(body)].flatMap(({ segment }) => {
    if (segment.length <= maxLength) return segment
    const words = segment.match(/\S+\s*|\s+/g) ?? []
    return gather(
      words.flatMap((word) => [...slicesOf(word, Math.ceil(lengths.even))]),
      lengths,
    )
  })
  return gather(pieces, lengths)
    .map((part) => part.trim())
    .filter(Boolean)
}

const listItem = /^(?:-|\d+\.) /

/** One text again. A list that went on in the next part goes on in a new line. */
export const joinDictationParts = (parts: readonly string[], isSingleLine: boolean): string =>
  parts.reduce((joined, part) => {
    const isNewLine = joined && !isSingleLine && listItem.test(part)
    return isNewLine ? `${joined}\n${part}` : joinTranscriptSegments([joined, part]).trim()
  }, '')
