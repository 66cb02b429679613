import type { Session, WebContents } from 'electron'
import type { BrowserTabState } from '#shared/browser'

/**
 * The tabs of the in-app browser for whoever works in it by program. Its window belongs to
 * `WindowManagementService`: `createBrowserWindow({ show: false })` makes it out of sight, or leaves it as it is,
 * `createBrowserWindow()` brings it to the front.
 */
export interface BrowserTabs {
  /** The session of whoever is signed in. */
  readonly session: Pick<Session, 'resolveHost'>
  /**
   * Opens a web address in a new tab and gives its id. Its page is there at once and loads, also while nobody sees
   * the window; without a window it makes a hidden one. The tab becomes the active one unless the person works in
   * another.
   */
  openTab(url: string): string
  /** The same with whatever somebody may write into the address bar; without it, the browser's first page. */
  createTab(url?: string): string
  activateTab(tabId: string): void
  closeTab(tabId: string): void
  /** The tab's living page; a home tab has none. */
  getWebContents(tabId: string): WebContents | undefined
  getActiveTabId(): string | null
  /** Whether the person has written something in the tab, or into the address bar above it. */
  isWrittenIn(tabId: string): boolean
  /** In the order of the strip. */
  listTabs(): readonly BrowserTabState[]
  /** The tabs that show a page, in the same order. */
  getWebTabIds(): readonly string[]
  /** Closes the tabs but for one home tab. */
  resetToHomeTab(): void
}
