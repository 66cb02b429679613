import { RE2JS } from 're2js'

/** In all files together. */
const LIMIT_MS = 10_000
/** In one text: nothing else is done meanwhile, not even a stop. */
const TEXT_LIMIT_MS = 2000
const SHOWN_CHARS = 200

const unusual = /[^\0-\u024f]/

/** A text may hold letters in other forms than those that are typed, such as wide ones or old radicals. */
const asTyped = (text: string): string => (unusual.test(text) ? text.normalize('NFKC') : text)

const finderFor = (pattern: string, isRegex: boolean): ((line: string) => boolean) => {
  if (isRegex) {
    const expression = RE2JS.compile(asTyped(pattern), RE2JS.CASE_INSENSITIVE)
    return (line) => expression.test(asTyped(line))
  }
  const wanted = asTyped(pattern).toLowerCase()
  return (line) => asTyped(line).toLowerCase().includes(wanted)
}

/**
 * Finds lines by a pattern of the model. JavaScript's own expressions can take for ever, some of them before
 * they look at any text, where no time limit reaches them. These grow only with the text.
 */
export class LineSearch {
  readonly #finds: (line: string) => boolean
  #leftMs = LIMIT_MS

  /** Throws when it is no valid pattern. */
  constructor(pattern: string, isRegex: boolean) {
    this.#finds = finderFor(pattern, isRegex)
  }

  /** The numbers of the lines with their texts. Throws when all searches together take too long. */
  find(text: string, limit: number): readonly (readonly [line: number, text: string])[] {
    const found: [number, string][] = []
    const start = performance.now()
    const end = start + Math.min(this.#leftMs, TEXT_LIMIT_MS)
    for (const [index, line] of text.split('\n').entries()) {
      if (found.length >= limit) break
      if (performance.now() > end)
        throw new Error('The search takes too long. Search with a simpler pattern, or in fewer files.')
      if (this.#finds(line)) found.push([index + 1, line.trim().slice(0, SHOWN_CHARS)])
    }
    this.#leftMs -= performance.now() - start
    return found
  }
}
