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
  /** They show that people talk about the place where they are: "door", "cold". */
  readonly surroundings: ReadonlySet<string>
  /** What verbs may end with and mean the same: "chiudila" is "chiudi". The longest first. */
  readonly endings: readonly string[]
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
  /** Nothing was said before it. */
  readonly isFirst: boolean
  /** Nothing was said after it. */
  readonly isLast: boolean
  /** It may also tell of something, as "the teams are done" does. */
  readonly mayBeStory: boolean
}

interface Words {
  readonly text: string
  readonly length: number
}

/** No phrase of the texts has more words, or signs where a language has no spaces. */
const LONGEST = 12
const aboutText: readonly string[] = ['text', 'style', 'language']
/** A command begins with one of these when something else was said before it: "I'm on the phone, don't listen". */
const beginning: readonly string[] = `
  open close show hide stop not ignore listen go scroll down up small big put
  summarize gist translate rewrite write
`
  .trim()
  .split(/\s+/)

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
    const begins = places.filter(
      (at) => at > 0 && (this.#longest(at, requests) > 0 || this.#beginsAfterRemark(at)),
    )
    for (const begin of [0, ...begins])
      for (const end of [this.#units.length, ...ends]) {
        const reading = begin < end ? this.#read(begin, end) : null
        if (reading) yield reading
      }
  }

  /** People are spoken to, or spoken of, where they are. */
  get isAboutSurroundings(): boolean {
    const { surroundings } = this.#ideas
    // As they are: "portami" has nothing to do with "porta", a door.
    return this.#units.some((_, at) =>
      this.#units
        .slice(at, at + LONGEST)
        .some((_, more) => surroundings.has(this.#phrase(at, at + more + 1))),
    )
  }

  /** "I have visitors | stop listening": what was said before it is a sentence of its own, about the speaker. */
  #beginsAfterRemark(at: number): boolean {
    const { ofPhrase, remarks, stories } = this.#ideas
    const length = this.#longest(at, ofPhrase)
    if (length === 0 || !beginning.includes(this.#ideaOf(at, length))) return false
    const first = this.#units.findIndex((_, to) => this.#longest(to, remarks) > 0)
    // A sentence doesn't end with "to" or "the".
    const isEnd = this.#longest(at - 1, ofPhrase, at) === 0
    const isStory = this.#units.some((_, to) => to < at && this.#longest(to, stories, at) > 0)
    return isEnd && !isStory && first >= 0 && first < at - 1 && first <= 2
  }

  #ideaOf(at: number, length: number): string {
    return this.#ideas.ofPhrase.get(this.#known(this.#phrase(at, at + length), this.#ideas.ofPhrase)) ?? ''
  }

  /** The phrase as it is known: "chiudila" as "chiudi", and "chiuderla" as "chiudere". */
  #known(phrase: string, phrases: { has(phrase: string): boolean }): string {
    if (phrases.has(phrase)) return phrase
    for (const ending of this.#ideas.endings) {
      const stem = phrase.slice(0, -ending.length)
      if (stem.length < 3 || !phrase.endsWith(ending)) continue
      const known = [stem, `${stem}e`].find((each) => phrases.has(each))
      if (known) return known
    }
    return phrase
  }

  #phrase(from: number, to: number): string {
    return this.#units.slice(from, to).join(this.#ideas.hasSpaces ? ' ' : '')
  }

  /** How many units the longest of these phrases has that begins here. */
  #longest(at: number, phrases: { has(phrase: string): boolean }, end = this.#units.length): number {
    for (let length = Math.min(LONGEST, end - at); length > 0; length--)
      if (phrases.has(this.#known(this.#phrase(at, at + length), phrases))) return length
    return 0
  }

  #read(begin: number, end: number): Reading | null {
    const { ofPhrase, ofPair, stories } = this.#ideas
    const ideas = new Set<string>()
    const about: number[] = []
    const unknown: number[] = []
    /** The second words of pairs. */
    const taken = new Set<number>()
    let mayBeStory = false
    for (let at = begin; at < end; ) {
      const phrase = this.#longest(at, ofPhrase, end)
      // "Take this down" as a whole goes before "take … down".
      const pair = phrase > 2 ? undefined : ofPair.get(this.#units[at] ?? '')
      // "Get it out of my way" is no "get … out".
      const second = pair
        ? this.#units.findIndex(
            (unit, to) => to > at && to < end && pair.has(unit) && this.#longest(to, ofPhrase, end) <= 1,
          )
        : -1
      const length = taken.has(at) || second > 0 ? 1 : phrase
      const story = this.#longest(at, stories, end)
      if (story > 0 && story === length) mayBeStory = true
      if (second > 0) {
        ideas.add(pair?.get(this.#units[second] ?? '') ?? '')
        taken.add(second)
      } else if (story > length) {
        return null
      } else if (length === 0) {
        unknown.push(at)
      } else if (!taken.has(at)) {
        const idea = this.#ideaOf(at, length)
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
      isFirst: begin === 0,
      isLast: end === this.#units.length,
      mayBeStory,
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

export const tellsOfSurroundings = (sentence: Sentence, ideas: Ideas): boolean =>
  new Reader(sentence, ideas).isAboutSurroundings
