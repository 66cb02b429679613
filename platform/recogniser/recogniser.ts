import { Decoder } from './decoder.ts'

export interface Heard {
  readonly event: 'partialresult' | 'result'
  readonly text: string
  /** So many samples of the sound had been heard then. */
  readonly at?: number
}

/**
 * A phrase of the grammar is always found, whatever was said. It counts only when single sounds, in any
 * order, don't fit much better; the limit lies between what was measured for known and for other phrases.
 */
const UNKNOWN_LIMIT = 15

/**
 * The decoder takes a room's first second for speech and finds words in it, also when nothing can be heard at
 * all. A voice is ten times as loud as this.
 */
const LOUDEST_SILENCE = 1000

/** A tenth of a second. */
const LONGEST_PIECE = 1600

/** Loading takes a second, and whoever changes the phrases begins anew each time. */
const idle: Decoder[] = []
export const warmUp = (): void => {
  if (idle.length === 0) idle.push(new Decoder())
}

/** Turns one microphone's sound into utterances. */
export class Recogniser {
  readonly #decoder = idle.pop() ?? new Decoder()
  readonly #grammar: string | undefined
  /** Of this utterance, to listen to it again. */
  #samples: Int16Array[] = []
  #hasSpoken = false
  /** Something could be heard since then. */
  #isAudible = false
  #partial = ''

  constructor(phrases: readonly string[] | null) {
    const known = phrases?.filter(
      (phrase) => /^[a-z' ]+$/.test(phrase) && phrase.split(' ').every((word) => this.#decoder.knows(word)),
    )
    if (known && known.length > 0) this.#grammar = this.#decoder.addGrammar(known)
    this.#decoder.start(this.#grammar)
  }

  /** Sound that had to wait comes all at once, and may hold a whole utterance with the silence after it. */
  accept(samples: Int16Array): Heard[] {
    const heard: Heard[] = []
    for (let at = 0; at < samples.length; at += LONGEST_PIECE) {
      const piece = samples.slice(at, at + LONGEST_PIECE)
      for (const each of this.#accept(piece)) heard.push({ ...each, at: at + piece.length })
    }
    return heard
  }

  #accept(samples: Int16Array): Heard[] {
    const isSpeaking = this.#decoder.accept(samples)
    if (this.#grammar) this.#samples.push(samples)
    this.#isAudible ||= samples.some((loudness) => Math.abs(loudness) > LOUDEST_SILENCE)
    const isAudible = this.#isAudible
    if (isSpeaking) {
      this.#hasSpoken = true
      return isAudible ? this.#hearMore() : []
    }
    if (this.#hasSpoken) {
      const heard = this.finish()
      return isAudible ? [heard] : []
    }
    this.#isAudible = false
    // A quiet room isn't worth remembering, but speech begins a little before it is noticed.
    this.#samples = this.#samples.slice(-20)
    return []
  }

  /** Ends the utterance at once, and tells it. */
  finish(): Heard {
    const text = this.#endUtterance()
    this.#samples = []
    this.#hasSpoken = false
    this.#isAudible = false
    this.#partial = ''
    this.#decoder.start(this.#grammar)
    return { event: 'result', text }
  }

  remove(): void {
    this.#decoder.end()
    idle.push(this.#decoder)
  }

  /** Among a few phrases one is found from the first sound on, so that says nothing yet. */
  #hearMore(): Heard[] {
    if (this.#grammar) return []
    const { text } = this.#decoder.heard
    if (text === this.#partial) return []
    this.#partial = text
    return [{ event: 'partialresult', text }]
  }

  #endUtterance(): string {
    this.#decoder.end()
    const { text, score } = this.#decoder.heard
    if (!this.#grammar || !text) return text
    const all = new Int16Array(this.#samples.reduce((length, samples) => length + samples.length, 0))
    let at = 0
    for (const samples of this.#samples) {
      all.set(samples, at)
      at += samples.length
    }
    this.#decoder.start('phones')
    this.#decoder.accept(all, false)
    this.#decoder.end()
    const difference = this.#decoder.heard.score - score
    return difference > UNKNOWN_LIMIT ? '[unk]' : text
  }
}
