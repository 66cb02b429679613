import { setTimeout } from 'node:timers/promises'
import { BrowserRefusal, type Fields } from '../../chromium/connection.ts'

interface Entry {
  readonly id: number
}

/** The pages that were here before, and those that one has come back from. */
export class NavigationHistory {
  readonly #command: (method: string, params?: Fields) => Promise<Fields>
  #entries: readonly Entry[] = []
  #current = 0

  constructor(command: (method: string, params?: Fields) => Promise<Fields>) {
    this.#command = command
  }

  canGoBack(): boolean {
    return this.#current > 0
  }

  canGoForward(): boolean {
    return this.#current < this.#entries.length - 1
  }

  goBack(): void {
    this.#go(this.#current - 1)
  }

  goForward(): void {
    this.#go(this.#current + 1)
  }

  /** Only the browser knows whether a page came beside the one before it or into its place. */
  async read(): Promise<void> {
    const { entries, currentIndex } = await this.#ask()
    this.#entries = entries as readonly Entry[]
    this.#current = currentIndex as number
  }

  /** While one process takes a page over from another, none answers for a moment. */
  async #ask(): Promise<Fields> {
    for (let tries = 0; ; tries++)
      try {
        return await this.#command('Page.getNavigationHistory')
      } catch (error) {
        if (!(error instanceof BrowserRefusal) || tries === 50) throw error
        await setTimeout(10)
      }
  }

  #go(to: number): void {
    const entry = this.#entries[to]
    if (!entry) return
    // Whoever asks again before that page is there means the one behind it.
    this.#current = to
    this.#command('Page.navigateToHistoryEntry', { entryId: entry.id }).catch(() => undefined)
  }
}
