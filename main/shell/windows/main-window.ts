import type { BrowserWindow } from 'electron'
import { createLogger, reportProblem } from '#main/node'
import { ENTRY_URL } from '#main/shell/page'
import type { OutsidePages } from './behaviour/outside-pages.ts'
import { revivePage } from './behaviour/revive-page.ts'
import { handleNewWindows } from './behaviour/window-pages.ts'
import { addZoomKeys } from './behaviour/zoom-keys.ts'
import type { WindowServices } from './window-services.ts'

const logger = createLogger('[MainWindow]:')

interface MainWindowOwner {
  readonly outsidePages: OutsidePages
  /** Decides what becomes of an address that the page wants to open. */
  open(url: string): void
  /** False while the window has to stay for the panel. */
  mayClose(): boolean
}

const askForMacPermissions = ({ dock, systemPreferences }: WindowServices): void => {
  dock.ensureVisible()
  systemPreferences
    .askForMediaAccess('microphone')
    .catch((error: unknown) => logger.error('Could not ask for the microphone', error))
  try {
    systemPreferences.isTrustedAccessibilityClient(true)
  } catch (error) {
    logger.error('Could not ask for accessibility access', error)
  }
}

/** Creates the main window and has it load its page. Nothing is shown yet. */
export const createMainWindow = (services: WindowServices, owner: MainWindowOwner): BrowserWindow => {
  const { app, windows, settings, screen, platform } = services
  const { workArea } = screen.getPrimaryDisplay()
  const window = windows.main(app.getName(), settings.getThemeBackground(), workArea)

  const { webContents } = window
  revivePage(webContents)
  owner.outsidePages.follow(window)
  handleNewWindows(window, (url) => owner.open(url))
  if (platform === 'win32') addZoomKeys(webContents)

  window.on('close', (event) => {
    if (owner.mayClose() || window.isMinimized()) return
    event.preventDefault()
    window.minimize()
  })
  if (platform === 'darwin') window.once('ready-to-show', () => askForMacPermissions(services))

  window.loadURL(ENTRY_URL).catch((error: NodeJS.ErrnoException) => {
    // Another address took its place: a deep link, or the page itself, went on before it had loaded.
    if (error.code === 'ERR_ABORTED' || window.isDestroyed()) return
    webContents.reload()
    reportProblem({
      id: 'main-window-failed-to-load',
      message: 'Error loading url, failed to initialize main window',
      error,
      extra: { platform },
    })
  })
  return window
}
