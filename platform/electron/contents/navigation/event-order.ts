import type { PageEvent } from '../page-link.ts'
import type { NavigationHistory } from './history.ts'

/** Frames have their place in the history of the page, too. */
const changesHistory = ({ method }: PageEvent): boolean =>
  method === 'Page.frameNavigated' || method === 'Page.navigatedWithinDocument'

/**
 * Holds the news of a page back until its place in the history is known: whoever hears of a new page may ask at
 * once whether there is a way back.
 */
export class EventOrder {
  readonly #history: NavigationHistory
  readonly #handle: (event: PageEvent) => void
  /** What came behind a new page while its place was looked up. */
  #behind: PageEvent[] | undefined

  constructor(history: NavigationHistory, handle: (event: PageEvent) => void) {
    this.#history = history
    this.#handle = handle
  }

  hear(event: PageEvent): void {
    if (this.#behind) {
      this.#behind.push(event)
      return
    }
    if (!changesHistory(event)) {
      this.#handle(event)
      return
    }
    this.#behind = []
    const goOn = () => {
      const behind = this.#behind ?? []
      this.#behind = undefined
      this.#handle(event)
      for (const next of behind) this.hear(next)
    }
    this.#history.read().then(goOn, goOn)
  }
}
