import type { BrowserStripWindow } from '#main/shell/ipc'
import { BROWSER_CHROME_HEIGHT } from '#shared/browser'
import { livePage, type Tab } from '../tab.ts'

/** A page that ends again and again is not loaded more often than this. */
const REVIVE_PAUSE_MS = 10_000

/** The part of the window below the strip, where the page of one tab lies at a time. */
export class PageArea {
  readonly #findWindow: () => BrowserStripWindow | null
  readonly #giveUp: (tab: Tab) => void
  #tab: Tab | undefined
  /** The tab gets the keyboard as soon as the person comes to the window. */
  #isFocusOwed = false

  /** Given also what becomes of a tab whose page ends again and again. */
  constructor(findWindow: () => BrowserStripWindow | null, giveUp: (tab: Tab) => void) {
    this.#findWindow = findWindow
    this.#giveUp = giveUp
  }

  /** Without a page in the tab, or with one that has ended, our own one is seen there. */
  show(tab: Tab): void {
    if (tab !== this.#tab || tab.problem) this.clear()
    this.#tab = tab
    if (tab.page && !tab.problem) this.#findWindow()?.contentView.addChildView(tab.page.view)
    this.layOut()
    this.#isFocusOwed = true
    this.giveFocus()
    this.revive()
  }

  clear(): void {
    const page = this.#tab?.page
    if (page) this.#findWindow()?.contentView.removeChildView(page.view)
    this.#tab = undefined
  }

  /** A page that nobody has seen yet needs a size, too: what it shows depends on that. */
  layOut(tab = this.#tab): void {
    const [width = 0, height = 0] = this.#findWindow()?.getContentSize() ?? []
    const y = tab?.isFullScreen ? 0 : BROWSER_CHROME_HEIGHT
    tab?.page?.view.setBounds({ x: 0, y, width, height: Math.max(0, height - y) })
  }

  /** The assistant opens pages while people type elsewhere: they keep the keyboard until they come here. */
  giveFocus(): void {
    const window = this.#findWindow()
    if (!this.#isFocusOwed || !this.#tab || !window?.isFocused()) return
    this.#isFocusOwed = false
    const contents = this.#tab.problem ? undefined : livePage(this.#tab)
    ;(contents ?? window.webContents).focus()
  }

  /**
   * A page whose process has ended takes no key, and people without a mouse could never leave it. So the strip gets
   * the keyboard, until the page has come again.
   */
  revive(): void {
    const window = this.#findWindow()
    const tab = this.#tab
    const contents = tab && livePage(tab)
    if (!tab || tab.problem || !contents?.isCrashed() || !window?.isFocused()) return
    const now = performance.now()
    if (now < (tab.revivedAt ?? Number.NEGATIVE_INFINITY) + REVIVE_PAUSE_MS) {
      this.#giveUp(tab)
      return
    }
    window.webContents.focus()
    tab.revivedAt = now
    contents.once('did-navigate', () => {
      if (tab !== this.#tab) return
      this.#isFocusOwed = true
      this.giveFocus()
    })
    contents.reload()
  }
}
