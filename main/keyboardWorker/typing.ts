import { setImmediate as turn } from 'node:timers/promises'
import type { SerialQueue } from '#shared/lib'
import type { Automation } from './automation/index.ts'
import { correctDictation } from './dictation-corrections.ts'
import type { Keys } from './keys.ts'
import type { KeyboardRequest } from './protocol.ts'

/** Between two pieces a typing can be ended, so none is long, also in a script that has no spaces. */
const LONGEST_PIECE = 32
const ENTER = '\n'
/** Asking which window is in front takes some systems longer than typing a word. */
const LOOK_INTERVAL_MS = 10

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
  readonly automation: Pick<Automation, 'typeString' | 'getActiveWindow'>
  readonly keys: Pick<Keys, 'press'>
  readonly strokes: SerialQueue
}

type Text = Omit<Extract<KeyboardRequest, { type: 'type-text' }>, 'type'>

/** Types texts, one at a time: a new one ends the last. */
export class Typing {
  readonly #services: TypingServices
  #current = new AbortController()

  constructor(services: TypingServices) {
    this.#services = services
  }

  /** False when it was ended before all of the text was typed. */
  async type({ text, applyDictationCorrections, locale, staysInWindow = false }: Text): Promise<boolean> {
    this.abort()
    const { signal } = this.#current
    const { automation, keys, strokes } = this.#services
    const isElsewhere = staysInWindow ? await this.#watchWindow() : async () => false
    const corrected = applyDictationCorrections ? correctDictation(text, locale) : text
    // The line feed alone ends a line; the carriage return before it would be a second one.
    const lines = corrected.replaceAll('\r', '').split('\n')
    for (const [index, line] of lines.entries())
      for (const piece of index > 0 ? [ENTER, ...piecesOf(line)] : piecesOf(line)) {
        // Other requests get their turn, above all one that ends this typing.
        await turn()
        if (signal.aborted || (await isElsewhere())) return false
        if (piece === ENTER) await keys.press(['enter'], 0, false)
        else await strokes.run(async () => automation.typeString(piece))
      }
    return true
  }

  /** The rest of a text must not end up in a window that has just opened. */
  async #watchWindow(): Promise<() => Promise<boolean>> {
    const { automation } = this.#services
    const window = await automation.getActiveWindow()
    let lookedAt = performance.now()
    return async () => {
      if (performance.now() - lookedAt < LOOK_INTERVAL_MS) return false
      lookedAt = performance.now()
      return (await automation.getActiveWindow()) !== window
    }
  }

  abort(): void {
    this.#current.abort()
    this.#current = new AbortController()
  }
}
