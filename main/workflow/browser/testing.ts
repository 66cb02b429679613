import { EventEmitter } from 'node:events'
import type { MenuItemConstructorOptions } from 'electron'
import { BrowserTabChannel, type BrowserWindows } from './browser-tab-channel.ts'
import { partitionOf } from './pages/browsing-session.ts'

/** A web page that loads at once whatever it is told to. */
export class FakePage extends EventEmitter {
  readonly loads: string[] = []
  isMuted = false
  isDead = false
  hasCrashed = false
  focused = 0
  reloads = 0
  /** Whether somebody has pressed something in it. */
  isPressed = true
  openWindow: (details: { url: string }) => unknown = () => undefined
  readonly navigationHistory = { canGoBack: () => this.loads.length > 1, canGoForward: () => false }

  getURL = () => this.loads.at(-1) ?? ''
  getTitle = () => `Page of ${this.getURL()}`
  isLoading = () => false
  isLoadingMainFrame = () => true
  readonly mainFrame = { executeJavaScript: async () => this.isPressed }
  isDestroyed = () => this.isDead
  isCrashed = () => this.hasCrashed
  isAudioMuted = () => this.isMuted
  setAudioMuted = (isMuted: boolean) => {
    this.isMuted = isMuted
  }
  setWindowOpenHandler = (handler: typeof this.openWindow) => {
    this.openWindow = handler
  }
  loadURL = async (url: string) => {
    this.loads.push(url)
    this.emit('did-navigate')
  }
  focus = () => void this.focused++
  reload = () => void this.reloads++
  close = () => {
    this.isDead = true
    this.emit('destroyed')
  }

  /** Whether the page may do what it wants to. */
  tries(event: 'will-navigate' | 'will-redirect', url: string): boolean {
    let isAllowed = true
    const preventDefault = () => {
      isAllowed = false
    }
    this.emit(event, { url, preventDefault })
    return isAllowed
  }
}

interface FakeView {
  readonly webContents: FakePage
  readonly partition: string
  bounds: object
  setBounds(bounds: object): void
}

class FakeWindow extends EventEmitter {
  readonly webContents = Object.assign(new FakePage(), {
    send: (channel: string, ...[value]: unknown[]) => void this.told.push([channel, value]),
  })
  readonly told: [channel: string, value: unknown][] = []
  children: FakeView[] = []
  isActive = true
  isGone = false
  readonly contentView = {
    addChildView: (view: FakeView) => {
      this.children = [...this.children.filter((other) => other !== view), view]
    },
    removeChildView: (view: FakeView) => {
      this.children = this.children.filter((other) => other !== view)
    },
  }
  isDestroyed = () => this.isGone
  isFocused = () => this.isActive
  getContentSize = () => [1200, 800]
  destroy = () => {
    this.isGone = true
    this.emit('closed')
  }
}

/** The browser with a window and pages that exist only here. */
export const createFakeBrowser = (platform: NodeJS.Platform = 'win32') => {
  const created: FakeWindow[] = []
  const menus: MenuItemConstructorOptions[][] = []
  const opened: string[] = []
  const windows = {
    browserWindow: null as FakeWindow | null,
    mainWindow: null,
    panelWindow: null,
    commandWindow: null,
    onBrowserWindowCreated: null as ((window: FakeWindow) => void) | null,
    onBrowserWindowResize: null as (() => void) | null,
    onBrowserWindowClosed: null as (() => void) | null,
    createBrowserWindow() {
      if (windows.browserWindow && !windows.browserWindow.isGone) return
      const window = new FakeWindow()
      created.push(window)
      windows.browserWindow = window
      window.on('closed', () => windows.onBrowserWindowClosed?.())
      windows.onBrowserWindowCreated?.(window)
    },
    openWebLinkExternally: (url: string) => opened.push(url) > 0,
    hideBrowserWindow: () => undefined,
    isVisible: false,
    isBrowserWindowVisible: () => windows.isVisible,
  }
  const sessionEvents = new EventEmitter()
  const limits = {
    setPermissionRequestHandler: () => undefined,
    setPermissionCheckHandler: () => undefined,
    on: sessionEvents.on.bind(sessionEvents),
  }
  class View implements FakeView {
    readonly webContents = new FakePage()
    readonly partition: string
    bounds: object = {}
    constructor({ webPreferences }: { webPreferences: { partition: string } }) {
      this.partition = webPreferences.partition
    }
    setBounds(bounds: object): void {
      this.bounds = bounds
    }
  }
  const cleared = new Set<string>()
  /** Pages that were ended since they held everything up. */
  const ended = new Set<FakePage>()
  const parts = {
    watch: {
      follow: (page: FakePage) => ({
        noteNews: () => undefined,
        get isEnded() {
          return ended.has(page)
        },
      }),
    },
    windows: windows as unknown as BrowserWindows,
    WebContentsView: View,
    Menu: {
      buildFromTemplate: (items: MenuItemConstructorOptions[]) => ({ popup: () => menus.push(items) }),
    },
    session: {
      fromPartition: (name: string) => ({
        ...limits,
        clearStorageData: async () => cleared.add(name),
        clearCache: async () => undefined,
        clearAuthCache: async () => undefined,
      }),
    },
    platform,
    searchUrl: 'https://search.example',
  }
  const tabs = new BrowserTabChannel(parts as unknown as ConstructorParameters<typeof BrowserTabChannel>[0])
  tabs.initializeListeners()
  const pageOf = (tabId: string): FakePage => {
    const page = tabs.getWebContents(tabId)
    if (!page) throw new Error('The tab has no page')
    return page as unknown as FakePage
  }
  return {
    tabs,
    windows,
    created,
    menus,
    opened,
    ended,
    sessionEvents,
    pageOf,
    urls: () => tabs.listTabs().map(({ url }) => url),
    active: () => tabs.listTabs().find(({ tabId }) => tabId === tabs.getActiveTabId()),
    isCleared: (userId: string | null) => cleared.has(partitionOf(userId)),
  }
}
