import type { BrowserWindow } from 'electron'
import { boundsBesidePanel } from './behaviour/geometry.ts'
import { revivePage } from './behaviour/revive-page.ts'
import { handleNewWindows, keepTitle, loadRoute } from './behaviour/window-pages.ts'
import type { WindowServices } from './window-services.ts'

interface BrowserWindowOwner {
  openWebLinkExternally(url: string): boolean
}

/** Creates the window of the in-app browser, which holds other pages below a strip of our own. */
export const createBrowserWindow = (
  { windows, settings, screen, translate }: WindowServices,
  owner: BrowserWindowOwner,
): BrowserWindow => {
  const title = translate('common:workspace.browser.windowTitle')
  const bounds = boundsBesidePanel(
    { width: 1200, height: 800 },
    settings.getLocalSettings().panelPosition,
    screen.getPrimaryDisplay().workArea,
  )
  const window = windows.browser(title, settings.getThemeBackground(), bounds)
  revivePage(window.webContents)
  keepTitle(window)
  handleNewWindows(window, (url) => owner.openWebLinkExternally(url))
  loadRoute(window, '/browser-window')
  return window
}
