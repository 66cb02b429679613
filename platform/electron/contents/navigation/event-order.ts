import type { PageEvent } from '../page-link.ts'
import type { NavigationHistory } from './history.ts'

/** A page that has had more addresses by then isn't waited for: nobody asks of each whether there is a way back. */
const MOST_HELD = 20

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
  /** A new page, and what came behind it while its place was looked up. */
  #held: PageEvent[] | undefined

  constructor(history: NavigationHistory, handle: (event: PageEvent) => void) {
    this.#history = history
    this.#handle = handle
  }

  hear(event: PageEvent): void {
    if (this.#held) {
      this.#held.push(event)
      if (this.#held.filter(changesHistory).length > MOST_HELD) this.#letAllPass()
    } else if (changesHistory(event)) this.#hold(event)
    else this.#handle(event)
  }

  #hold(event: PageEvent): void {
    const held = [event]
    this.#held = held
    const goOn = () => {
      if (this.#held !== held) return
      this.#held = undefined
      const [first, ...behind] = held
      if (first) this.#handle(first)
      for (const next of behind) this.hear(next)
    }
    this.#history.read().then(goOn, goOn)
  }

  #letAllPass(): void {
    const held = this.#held ?? []
    this.#held = undefined
    for (const event of held) this.#handle(event)
  }
}
