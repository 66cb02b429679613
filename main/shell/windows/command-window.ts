import type { BrowserWindow } from 'electron'
import type { LocalAppSettings } from '#shared/settings'
import { followDisplays } from './behaviour/follow-displays.ts'
import { overlayPosition } from './behaviour/geometry.ts'
import { revivePage } from './behaviour/revive-page.ts'
import { exists, handleNewWindows, keepTitle, loadRoute } from './behaviour/window-pages.ts'
import type { WindowServices } from './window-services.ts'

const [WIDTH, HEIGHT] = [400, 320]

interface CommandWindowOwner {
  openWebLinkExternally(url: string): boolean
  showOnAllWorkspacesAndFullScreen(window: BrowserWindow): void
}

/** Places the command feed as if it had the size of the settings; it keeps its own. */
export const placeCommandWindow = (
  feed: BrowserWindow | null,
  { screen }: WindowServices,
  settings: Partial<LocalAppSettings>,
): void => {
  if (!exists(feed)) return
  const { commandOverlayPosition = 'bottom-right' } = settings
  const { commandOverlayWidth = WIDTH, commandOverlayHeight = HEIGHT } = settings
  const { windowX, windowY } = overlayPosition(
    commandOverlayPosition,
    commandOverlayWidth,
    commandOverlayHeight,
    screen.getPrimaryDisplay().workArea,
  )
  feed.setPosition(windowX, windowY)
}

/** Creates the command feed, which only shows something: it takes neither clicks nor the keyboard. */
export const createCommandWindow = (services: WindowServices, owner: CommandWindowOwner): BrowserWindow => {
  const { windows, settings, screen, translate } = services
  const { commandOverlayPosition } = settings.getLocalSettings()
  const { workArea } = screen.getPrimaryDisplay()
  const { windowX: x, windowY: y } = overlayPosition(commandOverlayPosition, WIDTH, HEIGHT, workArea)
  const feed = windows.commandFeed(translate('common:controlFeed'), { x, y }, WIDTH, HEIGHT)

  revivePage(feed.webContents)
  keepTitle(feed)
  handleNewWindows(feed, (url) => owner.openWebLinkExternally(url))
  feed.setAlwaysOnTop(true, 'screen-saver')
  owner.showOnAllWorkspacesAndFullScreen(feed)
  feed.setIgnoreMouseEvents(true)
  followDisplays(screen, feed, () => placeCommandWindow(feed, services, settings.getLocalSettings()))
  // Shown without activating it: the program that takes the person's words keeps the focus.
  feed.once('ready-to-show', () => feed.showInactive())
  loadRoute(feed, '/command-feed?noToolbar=true')
  return feed
}
