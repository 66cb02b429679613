import { PageField, type PageMemory, QUESTION, type WatchMemory } from './protocol.ts'

/** Windows answer at once otherwise. What the page has set in motion until then takes as long again to come to rest. */
const LONGEST_SILENCE_MS = 1000
export const LOOK_EVERY_MS = 100
/** An ordinary page tells far less while it loads, and must not pay for a busy computer. */
const LEAST_NEWS = 20

interface FollowedPage {
  readonly memory: PageMemory
  /** How much was heard of it when the question before was asked: what came then may already be too much. */
  newsBefore: number
  newsAtQuestion: number
}

/**
 * Ends the process of a web page that keeps the main thread from hearing anything else. Which one that is shows by
 * how much was heard of each since the windows were asked.
 */
export class Standstill {
  readonly #memory: WatchMemory
  readonly #end: (processId: number) => void
  readonly #pages = new Map<number, FollowedPage>()
  #question = 0
  /** Counted and not measured: a computer that was asleep has looked at nothing, and held nobody up. */
  #silentLooks = 0

  constructor(memory: WatchMemory, end: (processId: number) => void) {
    this.#memory = memory
    this.#end = end
  }

  follow(id: number, memory: PageMemory): void {
    this.#pages.set(id, { memory, newsBefore: 0, newsAtQuestion: 0 })
  }

  forget(id: number): void {
    this.#pages.delete(id)
  }

  look(): void {
    const question = Atomics.load(this.#memory, QUESTION)
    if (question !== this.#question) {
      this.#question = question
      if (question > 0) this.#beginAnew(true)
    }
    if (question === 0) return
    this.#silentLooks++
    if (this.#silentLooks * LOOK_EVERY_MS >= LONGEST_SILENCE_MS) this.#endLoudest()
  }

  #endLoudest(): void {
    const [loudest] = [...this.#pages.values()]
      .map(({ memory, newsBefore }) => ({
        memory,
        processId: Atomics.load(memory, PageField.processId),
        news: Atomics.load(memory, PageField.news) - newsBefore,
      }))
      .filter(({ processId, news }) => processId > 0 && news >= LEAST_NEWS)
      .sort((a, b) => b.news - a.news)
    if (!loudest) return
    // First, so that whoever hears of the end knows why.
    Atomics.store(loudest.memory, PageField.isEnded, 1)
    Atomics.store(loudest.memory, PageField.processId, 0)
    this.#end(loudest.processId)
    // The next one is ended only when this one wasn't it.
    this.#beginAnew(false)
  }

  #beginAnew(isNewQuestion: boolean): void {
    this.#silentLooks = 0
    for (const page of this.#pages.values()) {
      const news = Atomics.load(page.memory, PageField.news)
      page.newsBefore = isNewQuestion ? page.newsAtQuestion : news
      page.newsAtQuestion = news
    }
  }
}
