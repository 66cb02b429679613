import type { BrowserWindow, Dialog, WebContents } from 'electron'
import { handleIpcInvoke, type OpenWindows, onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import type { BrowserTabChannel, BrowserWindows } from './browser-tab-channel.ts'
import { offerToClearData } from './clear-data.ts'

interface RequestParts {
  readonly tabs: BrowserTabChannel
  readonly windows: BrowserWindows & OpenWindows & { hideBrowserWindow(): void }
  readonly dialog: Pick<Dialog, 'showMessageBox'>
  readonly focusedWindow: () => BrowserWindow | null
}

/** Lets the windows open the browser, and its own strip steer it. */
export const registerBrowserRequests = ({ tabs, windows, dialog, focusedWindow }: RequestParts): void => {
  const resolveOpenSource = (asker: WebContents): string => {
    if (asker === windows.mainWindow?.webContents) return 'main_window'
    return asker === windows.panelWindow?.webContents ? 'panel' : 'other'
  }
  const emitOpenHiddenBrowserAnalytics = (trigger: 'view_button' | 'toggle', asker: WebContents) =>
    sendToRenderer(windows.mainWindow, 'usage-feature-used', {
      featureName: 'open_hidden_browser',
      additionalMetrics: { trigger, source: resolveOpenSource(asker) },
    })

  handleIpcInvoke('browser-open', ({ sender }, { urls = [], url }) => {
    windows.createBrowserWindow()
    tabs.restoreTabs(urls, url)
    emitOpenHiddenBrowserAnalytics('view_button', sender)
  })
  handleIpcInvoke('browser-toggle', ({ sender }) => {
    if (windows.isBrowserWindowVisible()) {
      windows.hideBrowserWindow()
      return { visible: false }
    }
    windows.createBrowserWindow()
    tabs.ensureDefaultTab()
    emitOpenHiddenBrowserAnalytics('toggle', sender)
    return { visible: true }
  })
  handleIpcInvoke('browser-visibility', () => {
    const exists = windows.browserWindow !== null && !windows.browserWindow.isDestroyed()
    return { exists, visible: windows.isBrowserWindowVisible() }
  })
  handleIpcInvoke('browser-tabs', () => {
    // Once the answer is there: the strip takes its first tab to be the active one.
    setImmediate(() => tabs.tellActiveTab())
    return tabs.listTabs()
  })
  handleIpcInvoke('browser-create-tab', (_event, url) => tabs.createTab(url))
  handleIpcInvoke('browser-clear-data', async () => {
    const parent = focusedWindow() ?? windows.browserWindow ?? windows.mainWindow
    const cleared = await offerToClearData(tabs.session, dialog, parent)
    // Pages that are open would still show what only their former visitor may see.
    if (cleared) for (const tabId of tabs.getWebTabIds()) tabs.reloadTab(tabId)
    return { cleared }
  })

  onIpcEvent('browser-close-tab', (_event, tabId) => tabs.closeTab(tabId))
  onIpcEvent('browser-activate-tab', (_event, tabId) => tabs.activateTab(tabId))
  // Keys may be faster than the strip, which then still means the tab that was in front before.
  onIpcEvent('browser-navigate', (_event, { tabId, input }) =>
    tabs.navigateTab(tabs.getActiveTabId() ?? tabId, input),
  )
  onIpcEvent('browser-go-back', (_event, tabId) => tabs.getWebContents(tabId)?.navigationHistory.goBack())
  onIpcEvent('browser-go-forward', (_event, tabId) =>
    tabs.getWebContents(tabId)?.navigationHistory.goForward(),
  )
  onIpcEvent('browser-reload', (_event, tabId) => tabs.reloadTab(tabId))
  onIpcEvent('browser-stop', (_event, tabId) => tabs.getWebContents(tabId)?.stop())
  onIpcEvent('browser-open-tab-externally', (_event, tabId) => tabs.openTabExternal(tabId))
  onIpcEvent('browser-open-all-externally', () => tabs.openAllTabsExternal())
  onIpcEvent('browser-toggle-audio', (_event, tabId) => tabs.toggleTabAudio(tabId))
  onIpcEvent('browser-tab-menu', (_event, tabId) => tabs.showTabContextMenu(tabId))
  onIpcEvent('browser-hide', () => windows.hideBrowserWindow())
}
