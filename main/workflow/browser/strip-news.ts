import { type BrowserStripWindow, sendToRenderer } from '#main/shell/ipc'
import { stateOf, type Tab } from './tab.ts'

/** A page that changes its title all the time changes it in the strip no more often than this. */
const PAUSE_MS = 100

/** Tells the strip how its tabs are. */
export class StripNews {
  readonly #findWindow: () => BrowserStripWindow | null
  readonly #hasTab: (tab: Tab) => boolean
  /** Tabs that were told of just now, and whether they have changed since. */
  readonly #told = new Map<Tab, boolean>()

  constructor(findWindow: () => BrowserStripWindow | null, hasTab: (tab: Tab) => boolean) {
    this.#findWindow = findWindow
    this.#hasTab = hasTab
  }

  push(tab: Tab): void {
    if (!this.#hasTab(tab)) return
    if (this.#told.has(tab)) {
      this.#told.set(tab, true)
      return
    }
    this.#told.set(tab, false)
    sendToRenderer(this.#findWindow(), 'browser-tab-changed', stateOf(tab))
    setTimeout(() => {
      const hasChanged = this.#told.get(tab)
      this.#told.delete(tab)
      if (hasChanged) this.push(tab)
    }, PAUSE_MS)
  }
}
