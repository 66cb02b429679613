import type { BrowserWindow, Rectangle } from 'electron'
import { endHungPage } from './behaviour/end-hung-page.ts'
import { followDisplays } from './behaviour/follow-displays.ts'
import { dockedPanelBounds, overlayPosition, panelWidth } from './behaviour/geometry.ts'
import { PanelPlace } from './behaviour/panel-place.ts'
import { revivePage } from './behaviour/revive-page.ts'
import { handleNewWindows, keepTitle } from './behaviour/window-pages.ts'
import { addZoomKeys } from './behaviour/zoom-keys.ts'
import type { WindowServices } from './window-services.ts'

interface PanelOwner {
  /** Decides what becomes of an address that the page wants to open. */
  open(url: string): void
  showOnAllWorkspacesAndFullScreen(window: BrowserWindow): void
}

/** The strip along the side of the screen that the person chose. */
export const panelStrip = ({ settings, screen }: WindowServices): Rectangle =>
  dockedPanelBounds(settings.getLocalSettings().panelPosition, screen.getPrimaryDisplay().workArea)

/** Creates the panel above everything else. */
export const createPanelWindow = (
  services: WindowServices,
  owner: PanelOwner,
): { panel: BrowserWindow; place: PanelPlace } => {
  const { windows, screen, platform, translate } = services
  const { workArea } = screen.getPrimaryDisplay()
  const { windowX: x, windowY: y } = overlayPosition('top-right', panelWidth, workArea.height, workArea)
  const panel = windows.panel(translate('common:panel.title'), { x, y }, workArea.height)

  revivePage(panel.webContents)
  endHungPage(panel.webContents)
  keepTitle(panel)
  handleNewWindows(panel, (url) => owner.open(url))
  if (platform === 'win32') addZoomKeys(panel.webContents)
  panel.setAlwaysOnTop(true, 'screen-saver')
  owner.showOnAllWorkspacesAndFullScreen(panel)
  const place = new PanelPlace(panel, panelStrip(services), services.HoldingView)
  followDisplays(screen, panel, () => place.dock(panelStrip(services)))
  return { panel, place }
}
