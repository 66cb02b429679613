import type { BrowserWindow } from 'electron'
import { followDisplays } from './behaviour/follow-displays.ts'
import { dockedPanelBounds, overlayPosition, panelWidth } from './behaviour/geometry.ts'
import { revivePage } from './behaviour/revive-page.ts'
import { exists, handleNewWindows, keepTitle } from './behaviour/window-pages.ts'
import { addZoomKeys } from './behaviour/zoom-keys.ts'
import type { WindowServices } from './window-services.ts'

interface PanelOwner {
  /** Decides what becomes of an address that the page wants to open. */
  open(url: string): void
  showOnAllWorkspacesAndFullScreen(window: BrowserWindow): void
}

/** Puts the panel at the side of the screen that the person chose. */
export const dockPanel = (panel: BrowserWindow | null, { settings, screen }: WindowServices): void => {
  const { panelPosition } = settings.getLocalSettings()
  if (exists(panel)) panel.setBounds(dockedPanelBounds(panelPosition, screen.getPrimaryDisplay().workArea))
}

/** Creates the panel above everything else. Clicks go through it until its page wants them. */
export const createPanelWindow = (services: WindowServices, owner: PanelOwner): BrowserWindow => {
  const { windows, screen, platform, translate } = services
  const { workArea } = screen.getPrimaryDisplay()
  const { windowX: x, windowY: y } = overlayPosition('top-right', panelWidth, workArea.height, workArea)
  const panel = windows.panel(translate('common:panel.title'), { x, y }, workArea.height)

  revivePage(panel.webContents)
  keepTitle(panel)
  handleNewWindows(panel, (url) => owner.open(url))
  if (platform === 'win32') addZoomKeys(panel.webContents)
  panel.setAlwaysOnTop(true, 'screen-saver')
  owner.showOnAllWorkspacesAndFullScreen(panel)
  panel.setIgnoreMouseEvents(true)
  dockPanel(panel, services)
  followDisplays(screen, panel, () => dockPanel(panel, services))
  return panel
}
