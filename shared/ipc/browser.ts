import type {
  BrowserTabState,
  BrowserTabSummary,
  ElementAction,
  PageElement,
  PageMarkup,
  PageText,
} from '#shared/browser'

/** The browser of Norvanta's own: its window, and whoever opens or steers it. */
interface BrowserRequests {
  /** Shows it with these pages; without any, with the tabs that it has. */
  'browser-open': (pages: { readonly url?: string; readonly urls?: readonly string[] }) => void
  'browser-toggle': () => { readonly visible: boolean }
  'browser-visibility': () => { readonly exists: boolean; readonly visible: boolean }
  /** In the order of the strip. The window is told once more which one is active. */
  'browser-tabs': () => readonly BrowserTabState[]
  /** Gives the tab's id. Without an address it shows the browser's first page. */
  'browser-create-tab': (url?: string) => string
  /** Asks the person first. */
  'browser-clear-data': () => { readonly cleared: boolean }

  'browser-automation-open': (page: { readonly url?: string; readonly show?: boolean }) => {
    readonly tabId: string
  }
  'browser-automation-show': (isVisible: boolean) => void
  'browser-automation-tabs': () => readonly BrowserTabSummary[]
  /** Without a tab they mean the active one. */
  'browser-automation-markup': (tabId?: string) => PageMarkup
  'browser-automation-all-markup': () => readonly PageMarkup[]
  'browser-automation-text': (tabId?: string) => PageText
  'browser-automation-elements': (tabId?: string) => readonly PageElement[]
  'browser-automation-click': (target: {
    readonly selector: string
    readonly tabId?: string
  }) => ElementAction
  'browser-automation-type': (target: {
    readonly selector: string
    readonly text: string
    readonly tabId?: string
    readonly submit?: boolean
  }) => ElementAction
}

interface BrowserMessagesToMain {
  'browser-close-tab': (tabId: string) => void
  'browser-activate-tab': (tabId: string) => void
  /** To an address, or to what the search engine finds for it. */
  'browser-navigate': (target: { readonly tabId: string; readonly input: string }) => void
  'browser-go-back': (tabId: string) => void
  'browser-go-forward': (tabId: string) => void
  'browser-reload': (tabId: string) => void
  'browser-stop': (tabId: string) => void
  /** In the browser that the person uses otherwise. */
  'browser-open-tab-externally': (tabId: string) => void
  'browser-open-all-externally': () => void
  'browser-toggle-audio': (tabId: string) => void
  'browser-tab-menu': (tabId: string) => void
  'browser-hide': () => void
}

interface BrowserMessagesToPanel {
  /** People open and close it in many places, and so does the assistant. */
  'browser-visibility-changed': (isVisible: boolean) => void
}

interface BrowserMessagesToBrowser {
  /** A tab is new or has changed. */
  'browser-tab-changed': (tab: BrowserTabState) => void
  'browser-tab-closed': (tab: { readonly tabId: string }) => void
  'browser-tab-activated': (tab: { readonly tabId: string }) => void
  'browser-focus-address': () => void
}

export interface BrowserChannels {
  requests: BrowserRequests
  toMain: BrowserMessagesToMain
  toPanel: BrowserMessagesToPanel
  toBrowser: BrowserMessagesToBrowser
}
