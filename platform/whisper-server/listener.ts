import { setImmediate as nextTurn } from 'node:timers/promises'
import { Recogniser, warmUp } from '../recogniser/recogniser.ts'

/** Part of what was said; both times in seconds. */
export interface Segment {
  readonly start: number
  readonly end: number
  readonly text: string
}

const SAMPLE_RATE = 16_000
const PIECE_SECONDS = 0.1

/** Listens to one recording after another, and answers other questions meanwhile. */
export class Listener {
  #last: Promise<unknown> = Promise.resolve()

  constructor() {
    warmUp()
  }

  listen(samples: Int16Array): Promise<Segment[]> {
    const heard = this.#last.then(() => this.#listen(samples))
    this.#last = heard.catch(() => undefined)
    return heard
  }

  async #listen(samples: Int16Array): Promise<Segment[]> {
    const recogniser = new Recogniser(null)
    const segments: Segment[] = []
    let start = 0
    const note = (text: string, end: number) => {
      if (text) segments.push({ start, end, text })
      start = end
    }
    try {
      for (let at = 0; at < samples.length; at += PIECE_SECONDS * SAMPLE_RATE) {
        const end = Math.min(at + PIECE_SECONDS * SAMPLE_RATE, samples.length)
        for (const { event, text } of recogniser.accept(samples.slice(at, end)))
          if (event === 'result') note(text, end / SAMPLE_RATE)
        await nextTurn()
      }
      note(recogniser.finish().text, samples.length / SAMPLE_RATE)
    } finally {
      recogniser.remove()
    }
    return segments
  }
}

/** As Whisper writes: each part of what was said in a line of its own, and all of it as a sentence. */
export const asSentence = (segments: readonly Segment[]): Segment[] =>
  segments.map((segment, index) => {
    const words = segment.text.replace(/\bi\b/g, 'I')
    const text = index === 0 ? words.charAt(0).toUpperCase() + words.slice(1) : words
    return { ...segment, text: ` ${text}${index === segments.length - 1 ? '.' : ''}` }
  })
