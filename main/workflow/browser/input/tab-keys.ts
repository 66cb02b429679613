import type { Input, WebContents } from 'electron'
import { type BrowserStripWindow, sendToRenderer } from '#main/shell/ipc'
import type { BrowserTabs } from '../browser-tabs.ts'
import { type BrowserShortcut, shortcutOf } from './shortcuts.ts'

const ZOOM_STEP = 0.5
/** About half and four times the size. */
const ZOOM_LIMIT = { least: -4, most: 8 } as const

interface Parts {
  readonly tabs: BrowserTabs
  readonly findWindow: () => BrowserStripWindow | null
  readonly platform: NodeJS.Platform
}

/** Carries out the keys that belong to the browser and not to the page in it. */
export class TabKeys {
  readonly #parts: Parts

  constructor(parts: Parts) {
    this.#parts = parts
  }

  /** True when the key was for the browser. */
  handle(input: Input): boolean {
    const shortcut = shortcutOf(input, this.#parts.platform)
    if (!shortcut) return false
    // A key that somebody can't let go of in time must not close one tab after the other.
    if (!input.isAutoRepeat || /^(zoom|next|previous)-/.test(shortcut)) this.#actions[shortcut]()
    return true
  }

  readonly #actions: Readonly<Record<BrowserShortcut, () => void>> = {
    'next-tab': () => this.#cycleActiveTab(1),
    'previous-tab': () => this.#cycleActiveTab(-1),
    'new-tab': () => void this.#parts.tabs.createTab(),
    'close-tab': () => this.#parts.tabs.closeTab(this.#activeId),
    reload: () => this.#activePage?.reload(),
    'focus-address': () => this.#focusAddress(),
    'zoom-in': () => this.#zoomActiveTab(1),
    'zoom-out': () => this.#zoomActiveTab(-1),
    'zoom-reset': () => this.#zoomActiveTab(0),
  }

  get #activeId(): string {
    return this.#parts.tabs.getActiveTabId() ?? ''
  }

  get #activePage(): WebContents | undefined {
    return this.#parts.tabs.getWebContents(this.#activeId)
  }

  #focusAddress(): void {
    const window = this.#parts.findWindow()
    window?.webContents.focus()
    sendToRenderer(window, 'browser-focus-address')
  }

  #cycleActiveTab(direction: 1 | -1): void {
    const { tabs } = this.#parts
    const all = tabs.listTabs()
    const at = all.findIndex(({ tabId }) => tabId === this.#activeId)
    const next = all[(at + direction + all.length) % all.length]
    if (next) tabs.activateTab(next.tabId)
  }

  /** Zero is the page's own size. */
  #zoomActiveTab(direction: -1 | 0 | 1): void {
    const page = this.#activePage
    const level = direction === 0 ? 0 : (page?.getZoomLevel() ?? 0) + direction * ZOOM_STEP
    page?.setZoomLevel(Math.min(ZOOM_LIMIT.most, Math.max(ZOOM_LIMIT.least, level)))
  }
}
