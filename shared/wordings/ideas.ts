import type { Sentence } from './read-sentence.ts'

/** What the words of a language stand for when somebody speaks to Norvanta as to a person. */
export interface Ideas {
  /** The idea of each word or short phrase; empty for those that tell nothing. */
  readonly ofPhrase: ReadonlyMap<string, string>
  /** "Put … away": two words with others between them, by the first one. */
  readonly ofPair: ReadonlyMap<string, ReadonlyMap<string, string>>
  /** They begin what is only said beside the command: "because …". */
  readonly remarks: ReadonlySet<string>
  /** They begin the command when something else was said before it: "could you …". */
  readonly requests: ReadonlySet<string>
  /** They tell of somebody else, or of another time: "she", "yesterday". */
  readonly stories: ReadonlySet<string>
  readonly hasSpaces: boolean
}

/** One way of understanding a sentence. */
export interface Reading {
  readonly ideas: ReadonlySet<string>
  /** Each may be a name: words that stand for nothing known, the longest first. */
  readonly names: readonly Words[]
  /** From the first to the last word about the text that somebody means. */
  readonly about: string
  /** How many words nobody knows, or signs where a language has no spaces. */
  readonly strange: number
  readonly length: number
  /** Nothing was said beside it. */
  readonly isWhole: boolean
}

interface Words {
  readonly text: string
  readonly length: number
}

/** No phrase of the texts has more words, or signs where a language has no spaces. */
const LONGEST = 12
const aboutText: readonly string[] = ['text', 'style', 'language']

class Reader {
  readonly #ideas: Ideas
  readonly #sentence: Sentence
  readonly #units: readonly string[]
  /** Where each unit begins among the words. */
  readonly #starts: readonly number[]

  constructor(sentence: Sentence, ideas: Ideas) {
    this.#ideas = ideas
    this.#sentence = sentence
    this.#units = ideas.hasSpaces ? sentence.words.split(' ') : [...sentence.words]
    let at = 0
    this.#starts = this.#units.map((unit) => {
      const start = at
      at += unit.length + (ideas.hasSpaces ? 1 : 0)
      return start
    })
  }

  /** The whole sentence first, then less and less of it. */
  *readings(): Generator<Reading> {
    const { remarks, requests } = this.#ideas
    const places = this.#units.map((_, at) => at)
    const ends = places.filter((at) => at > 0 && this.#longest(at, remarks) > 0).reverse()
    const begins = places.filter((at) => at > 0 && this.#longest(at, requests) > 0)
    for (const begin of [0, ...begins])
      for (const end of [this.#units.length, ...ends]) {
        const reading = begin < end ? this.#read(begin, end) : null
        if (reading) yield reading
      }
  }

  #phrase(from: number, to: number): string {
    return this.#units.slice(from, to).join(this.#ideas.hasSpaces ? ' ' : '')
  }

  /** How many units the longest of these phrases has that begins here. */
  #longest(at: number, phrases: { has(phrase: string): boolean }, end = this.#units.length): number {
    for (let length = Math.min(LONGEST, end - at); length > 0; length--)
      if (phrases.has(this.#phrase(at, at + length))) return length
    return 0
  }

  #read(begin: number, end: number): Reading | null {
    const { ofPhrase, ofPair, stories } = this.#ideas
    const ideas = new Set<string>()
    const about: number[] = []
    const unknown: number[] = []
    /** The second words of pairs. */
    const taken = new Set<number>()
    for (let at = begin; at < end; ) {
      const pair = ofPair.get(this.#units[at] ?? '')
      const second = pair ? this.#units.findIndex((unit, to) => to > at && to < end && pair.has(unit)) : -1
      const length = taken.has(at) || second > 0 ? 1 : this.#longest(at, ofPhrase, end)
      if (second > 0) {
        ideas.add(pair?.get(this.#units[second] ?? '') ?? '')
        taken.add(second)
      } else if (length === 0) {
        if (this.#longest(at, stories, end) > 0) return null
        unknown.push(at)
      } else if (!taken.has(at)) {
        const idea = ofPhrase.get(this.#phrase(at, at + length)) ?? ''
        ideas.add(idea)
        if (aboutText.includes(idea)) about.push(at, at + length - 1)
      }
      at += Math.max(1, length)
    }
    ideas.delete('')
    return {
      ideas,
      names: this.#namesIn(unknown),
      about: this.#original(about[0], about.at(-1)),
      strange: unknown.length,
      length: end - begin,
      isWhole: begin === 0 && end === this.#units.length,
    }
  }

  #namesIn(unknown: readonly number[]): Words[] {
    return unknown
      .flatMap((first, index) =>
        unknown
          .slice(index)
          .filter((last, more) => last === first + more)
          .map((last) => ({ text: this.#original(first, last), length: last - first + 1 })),
      )
      .sort((one, other) => other.length - one.length)
  }

  #original(first: number | undefined, last: number | undefined): string {
    if (first === undefined || last === undefined) return ''
    const end = (this.#starts[last] ?? 0) + (this.#units[last]?.length ?? 0)
    return this.#sentence.original(this.#starts[first] ?? 0, end)
  }
}

/** Every way of understanding the sentence that tells no story. */
export const readingsOf = (sentence: Sentence, ideas: Ideas): Iterable<Reading> =>
  new Reader(sentence, ideas).readings()
