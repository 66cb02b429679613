import type { BrowserWindow, Input, Menu, Session, WebContents } from 'electron'
import { createLogger } from '#main/node'
import { type BrowserStripWindow, sendToRenderer } from '#main/shell/ipc'
import type { BrowserTabState } from '#shared/browser'
import { createUUID, isWebAddress } from '#shared/lib'
import type { BrowserTabs } from './browser-tabs.ts'
import { pageMenu, tabMenu } from './input/menus.ts'
import { resolveNavigationInput } from './input/navigation-input.ts'
import { isWriting } from './input/shortcuts.ts'
import { TabKeys } from './input/tab-keys.ts'
import { limitBrowsing, partitionOf } from './pages/browsing-session.ts'
import { PageArea } from './pages/page-area.ts'
import { createPage, type ViewClass } from './pages/page-view.ts'
import { StripNews } from './strip-news.ts'
import { livePage, stateOf, type Tab, type TabOrigin, type TabPage } from './tab.ts'
import type { PageWatch } from './watch/page-watch.ts'

const logger = createLogger('[BrowserTabChannel]:')

/** As many as somebody still finds their way in, when several pages are opened at once. */
const MOST_RESTORED_TABS = 10
/** A page that opens one tab after the other would use up the memory. */
const MOST_TABS_OF_A_PAGE = 10

/** The window's own service, as far as the tabs need it. */
export interface BrowserWindows {
  readonly browserWindow: BrowserStripWindow | null
  onBrowserWindowCreated: ((window: BrowserWindow) => void) | null
  onBrowserWindowResize: (() => void) | null
  onBrowserWindowClosed: (() => void) | null
  createBrowserWindow(options?: { readonly show?: boolean }): void
  isBrowserWindowVisible(): boolean
  openWebLinkExternally(url: string): boolean
}

interface Parts {
  readonly windows: BrowserWindows
  readonly WebContentsView: ViewClass
  readonly Menu: Pick<typeof Menu, 'buildFromTemplate'>
  readonly session: { fromPartition(partition: string): Session }
  readonly platform: NodeJS.Platform
  readonly searchUrl: string
  readonly watch: Pick<PageWatch, 'follow'>
}

/**
 * Owns the tabs of the in-app browser. They live as long as its window, in which the page of the active tab lies
 * below the strip that shows them all.
 */
export class BrowserTabChannel implements BrowserTabs {
  readonly #parts: Parts
  #tabs: readonly Tab[] = []
  #activeTabId: string | null = null
  #partition = partitionOf(null)
  readonly #limitedPartitions = new Set<string>()
  readonly #area = new PageArea(
    () => this.#window,
    (tab) => this.#setProblem(tab, 'ended'),
  )
  readonly #news = new StripNews(
    () => this.#window,
    (tab) => this.#tabs.includes(tab),
  )
  readonly #keys: TabKeys

  constructor(parts: Parts) {
    this.#parts = parts
    this.#keys = new TabKeys({ tabs: this, findWindow: () => this.#window, platform: parts.platform })
  }

  /** Follows the window from its first moment on. */
  initializeListeners(): void {
    const { windows } = this.#parts
    windows.onBrowserWindowCreated = (window) => {
      this.#attachShortcuts(window.webContents)
      window.on('show', () => this.ensureDefaultTab())
      window.on('focus', () => {
        this.#area.giveFocus()
        this.#area.revive()
      })
      // What nobody sees must not be heard either.
      window.on('hide', () => this.#muteAllTabs())
      window.on('minimize', () => this.#muteAllTabs())
    }
    windows.onBrowserWindowResize = () => this.#area.layOut()
    windows.onBrowserWindowClosed = () => this.#disposeAllTabs()
  }

  /** Shows the pages of somebody else from now on, or of nobody; what the last person had open is closed. */
  setUser(userId: string | null): void {
    const partition = partitionOf(userId)
    if (partition === this.#partition) return
    logger.info('Switching browser session for user change')
    this.#partition = partition
    this.#disposeAllTabs()
    // A window that is only asked to close could still be taken for the next person's.
    this.#window?.destroy()
  }

  get session(): Session {
    return this.#parts.session.fromPartition(this.#partition)
  }

  openTab(url: string): string {
    if (resolveNavigationInput(url, this.#parts.searchUrl) === null)
      throw new Error('The browser opens only web addresses.')
    const origin = { isQuiet: !this.#parts.windows.isBrowserWindowVisible() }
    return this.#isInUse ? this.#addTab(url, origin).tabId : this.#createTab(url, origin)
  }

  createTab(url?: string): string {
    return this.#createTab(url)
  }

  getWebContents(tabId: string): WebContents | undefined {
    const tab = this.#find(tabId)
    return tab && livePage(tab)
  }

  getActiveTabId(): string | null {
    return this.#activeTabId
  }

  isWrittenIn(tabId: string): boolean {
    return this.#find(tabId)?.isWrittenIn === true
  }

  listTabs(): readonly BrowserTabState[] {
    return this.#tabs.map(stateOf)
  }

  getWebTabIds(): readonly string[] {
    return this.#tabs.filter(livePage).map(({ tabId }) => tabId)
  }

  resetToHomeTab(): void {
    if (this.#tabs.length === 0) return
    const home = this.#tabs.find((tab) => !tab.page)?.tabId ?? this.createTab()
    this.activateTab(home)
    this.closeOtherTabs(home)
  }

  /**
   * Shows these pages and no others but those in which the person has written, perhaps half a letter; without any web
   * address the tabs stay as they are.
   */
  restoreTabs(urls: readonly string[], url = ''): void {
    const preferred = url.trim()
    const candidates = new Set([...urls.map((address) => address.trim()), preferred].filter(isWebAddress))
    const kept = new Map<string, Tab>()
    for (const address of [...candidates].slice(0, MOST_RESTORED_TABS))
      kept.set(address, this.#findTabByUrl(address) ?? this.#addTab(address))
    const chosen = kept.get(preferred) ?? [...kept.values()][0]
    if (!chosen) {
      this.ensureDefaultTab()
      return
    }
    this.activateTab(chosen.tabId)
    const keptTabs = new Set(kept.values())
    this.#closeTabs((tab) => !keptTabs.has(tab) && !tab.isWrittenIn)
  }

  ensureDefaultTab(): void {
    if (this.#tabs.length === 0) this.createTab()
  }

  activateTab(tabId: string): void {
    const window = this.#window
    const tab = this.#find(tabId)
    if (!window || !tab) return
    this.#activeTabId = tabId
    this.#area.show(tab)
    sendToRenderer(window, 'browser-tab-activated', { tabId })
  }

  /** Says which tab is in front, after the windows have learnt of the tabs. */
  tellActiveTab(): void {
    if (this.#activeTabId) sendToRenderer(this.#window, 'browser-tab-activated', { tabId: this.#activeTabId })
  }

  navigateTab(tabId: string, input: string): void {
    const tab = this.#find(tabId)
    if (!tab) return
    this.#load(tab, input)
    if (tabId === this.#activeTabId) this.#area.show(tab)
  }

  closeTab(tabId: string): void {
    this.#closeTabs((tab) => tab.tabId === tabId)
  }

  closeOtherTabs(tabId: string): void {
    if (this.#find(tabId)) this.#closeTabs((tab) => tab.tabId !== tabId)
  }

  closeTabsToRight(tabId: string): void {
    const at = this.#tabs.findIndex((tab) => tab.tabId === tabId)
    const toRight = at < 0 ? [] : this.#tabs.slice(at + 1)
    this.#closeTabs((tab) => toRight.includes(tab))
  }

  reloadTab(tabId: string): void {
    this.getWebContents(tabId)?.reload()
  }

  toggleTabAudio(tabId: string): void {
    const contents = this.getWebContents(tabId)
    if (!contents) return
    contents.setAudioMuted(!contents.isAudioMuted())
    for (const tab of this.#tabs) if (tab.tabId === tabId) this.#news.push(tab)
  }

  openTabExternal(tabId: string): void {
    this.#parts.windows.openWebLinkExternally(this.getWebContents(tabId)?.getURL() ?? '')
  }

  openAllTabsExternal(): void {
    for (const { tabId } of this.#tabs) this.openTabExternal(tabId)
  }

  showTabContextMenu(tabId: string): void {
    if (this.#find(tabId)) this.#popUp(tabMenu(tabId, this.listTabs(), this))
  }

  /** True when the key was for the browser and not for the page. */
  handleShortcut(input: Input): boolean {
    return this.#keys.handle(input)
  }

  get #window(): BrowserStripWindow | null {
    const { browserWindow } = this.#parts.windows
    return browserWindow && !browserWindow.isDestroyed() ? browserWindow : null
  }

  /**
   * Whoever works in a page stays there, and so does what they type. They also find what they have begun to write when
   * they come back from another program.
   */
  get #isInUse(): boolean {
    const tab = this.#find(this.#activeTabId)
    return tab !== undefined && (tab.isWrittenIn === true || this.#window?.isFocused() === true)
  }

  #find(tabId: string | null): Tab | undefined {
    return this.#tabs.find((tab) => tab.tabId === tabId)
  }

  #findTabByUrl(address: string): Tab | undefined {
    const { href } = new URL(address)
    return this.#tabs.find((tab) => livePage(tab)?.getURL() === href)
  }

  #createTab(url?: string, origin?: TabOrigin): string {
    this.#parts.windows.createBrowserWindow({ show: false })
    const { tabId } = this.#addTab(url, origin)
    this.activateTab(tabId)
    return tabId
  }

  /**
   * Once a page has opened many, with all that these have opened, the last one of them shows the next address. What
   * somebody has written in one stays.
   */
  #openFromPage(opener: Tab, url: string): void {
    if (!this.#tabs.includes(opener)) return
    const { tabId, openedBy = tabId, isQuiet } = opener
    const isBehind = this.#isInUse && tabId !== this.#activeTabId
    const opened = this.#tabs.filter((tab) => tab.openedBy === openedBy)
    let last = opened.findLast(({ isWrittenIn }) => !isWrittenIn)
    if (last && opened.length >= MOST_TABS_OF_A_PAGE) this.navigateTab(last.tabId, url)
    else last = this.#addTab(url, { openedBy, isQuiet })
    if (!isBehind) this.activateTab(last.tabId)
  }

  #addTab(input = '', origin: TabOrigin = {}): Tab {
    const tab: Tab = { ...origin, tabId: createUUID(), isPlayingAudio: false, isFullScreen: false }
    this.#tabs = [...this.#tabs, tab]
    this.#load(tab, input)
    this.#area.layOut(tab)
    this.#news.push(tab)
    return tab
  }

  /** A tab gets its page with the first address, and keeps it. */
  #load(tab: Tab, input: string): void {
    const address = resolveNavigationInput(input, this.#parts.searchUrl)
    if (!address) return
    tab.page ??= this.#createPage(tab)
    tab.page.presses.expectFile()
    // A page that can't be reached is nothing of ours; the tab shows how it went.
    livePage(tab)
      ?.loadURL(address)
      .catch(() => undefined)
  }

  #limitSession(): void {
    if (this.#limitedPartitions.has(this.#partition)) return
    this.#limitedPartitions.add(this.#partition)
    limitBrowsing(this.session, {
      isSeen: () => this.#parts.windows.isBrowserWindowVisible(),
      isWanted: (contents) =>
        this.#tabs.some(({ page }) => page?.contents === contents && page.presses.takeFileOffer()),
    })
  }

  #createPage(tab: Tab): TabPage {
    this.#limitSession()
    const { WebContentsView } = this.#parts
    const page = createPage(WebContentsView, {
      partition: this.#partition,
      isQuiet: tab.isQuiet,
      openTab: (url) => this.#openFromPage(tab, url),
      watch: this.#parts.watch,
    })
    const { contents } = page
    const push = () => this.#news.push(tab)
    const pushWith = (change: Partial<Tab>) => {
      Object.assign(tab, change)
      push()
    }
    contents.on('destroyed', () => this.#forgetTabs([tab]))
    // The framework has to finish with the old process first.
    contents.on('render-process-gone', () =>
      setImmediate(() => {
        if (page.watched.isEnded) this.#setProblem(tab, 'heldUp')
        else this.#area.revive()
      }),
    )
    contents.on('did-navigate', () => {
      const wasHidden = tab.problem !== undefined
      // The next page may have no icon, and must not show the last one's.
      pushWith({ favicon: undefined, problem: undefined, isWrittenIn: false })
      if (wasHidden && tab.tabId === this.#activeTabId) this.#area.show(tab)
    })
    contents.on('did-navigate-in-page', push)
    contents.on('page-title-updated', push)
    contents.on('did-stop-loading', push)
    // A frame inside the page may load while a film plays.
    contents.on('did-start-loading', () =>
      pushWith(contents.isLoadingMainFrame() ? { isPlayingAudio: false } : {}),
    )
    contents.on('media-started-playing', () => pushWith({ isPlayingAudio: true }))
    contents.on('media-paused', () => pushWith({ isPlayingAudio: false }))
    contents.on('page-favicon-updated', (_event, [favicon]) => pushWith({ favicon }))
    contents.on('enter-html-full-screen', () => this.#setFullScreen(tab, true))
    contents.on('leave-html-full-screen', () => this.#setFullScreen(tab, false))
    contents.on('context-menu', (_event, place) =>
      this.#popUp(
        pageMenu(contents, place, {
          createTab: (url) => this.createTab(url),
          openExternally: (url) => this.#parts.windows.openWebLinkExternally(url),
        }),
      ),
    )
    this.#attachShortcuts(contents, () => {
      tab.isWrittenIn = true
    })
    return page
  }

  #attachShortcuts(contents: WebContents, noteWriting?: () => void): void {
    contents.on('before-input-event', (event, input) => {
      if (this.handleShortcut(input)) event.preventDefault()
      else if (isWriting(input)) noteWriting?.()
    })
  }

  #popUp(items: Parameters<typeof Menu.buildFromTemplate>[0]): void {
    const window = this.#window
    if (window) this.#parts.Menu.buildFromTemplate(items).popup({ window })
  }

  /** The page isn't there any more; the tab says so in its place. */
  #setProblem(tab: Tab, problem: Tab['problem']): void {
    tab.problem = problem
    this.#news.push(tab)
    if (tab.tabId === this.#activeTabId) this.#area.show(tab)
  }

  #setFullScreen(tab: Tab, isFullScreen: boolean): void {
    tab.isFullScreen = isFullScreen
    this.#area.layOut()
  }

  #closeTabs(isClosed: (tab: Tab) => boolean): void {
    const closed = this.#tabs.filter(isClosed)
    this.#forgetTabs(closed)
    for (const tab of closed) livePage(tab)?.close()
  }

  #forgetTabs(gone: readonly Tab[]): void {
    const known = gone.filter((tab) => this.#tabs.includes(tab))
    const wasActive = known.some(({ tabId }) => tabId === this.#activeTabId)
    if (wasActive) this.#area.clear()
    this.#tabs = this.#tabs.filter((tab) => !known.includes(tab))
    for (const { tabId } of known) sendToRenderer(this.#window, 'browser-tab-closed', { tabId })
    if (!wasActive) return
    this.#activeTabId = null
    const last = this.#tabs.at(-1)
    if (last) this.activateTab(last.tabId)
    else if (this.#window) this.createTab()
  }

  #disposeAllTabs(): void {
    this.#area.clear()
    const tabs = this.#tabs
    this.#tabs = []
    this.#activeTabId = null
    for (const tab of tabs) livePage(tab)?.close()
  }

  #muteAllTabs(): void {
    for (const tab of this.#tabs) {
      livePage(tab)?.setAudioMuted(true)
      this.#news.push(tab)
    }
  }
}
