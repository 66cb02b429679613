import { setImmediate as turn } from 'node:timers/promises'
import type { SerialQueue } from '#shared/lib'
import type { Automation } from './automation/index.ts'
import { correctDictation } from './dictation-corrections.ts'
import type { Keys } from './keys.ts'

/** Between two pieces a typing can be ended, so none is long, also in a script that has no spaces. */
const LONGEST_PIECE = 32
const ENTER = '\n'

/** The words of a line, each with the space behind it. Nothing of the line is missing. */
const piecesOf = (line: string): string[] =>
  line.split(/(?<= )/).flatMap((word) => {
    if (word.length <= LONGEST_PIECE) return word || []
    const characters = [...word]
    const count = Math.ceil(characters.length / LONGEST_PIECE)
    return Array.from({ length: count }, (_, at) =>
      characters.slice(at * LONGEST_PIECE, (at + 1) * LONGEST_PIECE).join(''),
    )
  })

interface TypingServices {
  readonly automation: Pick<Automation, 'typeString'>
  readonly keys: Pick<Keys, 'press'>
  readonly strokes: SerialQueue
}

interface Text {
  readonly text: string
  readonly applyDictationCorrections: boolean
  readonly locale: string
}

/** Types texts, one at a time: a new one ends the last. */
export class Typing {
  readonly #services: TypingServices
  #current = new AbortController()

  constructor(services: TypingServices) {
    this.#services = services
  }

  /** False when it was ended before all of the text was typed. */
  async type({ text, applyDictationCorrections, locale }: Text): Promise<boolean> {
    this.abort()
    const { signal } = this.#current
    const { automation, keys, strokes } = this.#services
    const corrected = applyDictationCorrections ? correctDictation(text, locale) : text
    // The line feed alone ends a line; the carriage return before it would be a second one.
    const lines = corrected.replaceAll('\r', '').split('\n')
    for (const [index, line] of lines.entries())
      for (const piece of index > 0 ? [ENTER, ...piecesOf(line)] : piecesOf(line)) {
        // Other requests get their turn, above all one that ends this typing.
        await turn()
        if (signal.aborted) return false
        if (piece === ENTER) await keys.press(['enter'], 0, false)
        else await strokes.run(async () => automation.typeString(piece))
      }
    return true
  }

  abort(): void {
    this.#current.abort()
    this.#current = new AbortController()
  }
}
