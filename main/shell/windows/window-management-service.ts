import type { App, BrowserWindow, Screen, Shell, SystemPreferences } from 'electron'
import { createLogger, reportProblem } from '#main/node'
import { type CommandWindow, type MainWindow, type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import { ENTRY_URL, isOwnPage } from '#main/shell/page'
import type { SignInLoadFailure } from '#shared/ipc'
import { isWebAddress } from '#shared/lib'
import type { LocalAppSettings, ScreenPosition } from '#shared/settings'
import type { DockVisibility } from './dock-visibility.ts'
import { followDisplays } from './follow-displays.ts'
import { dockedPanelBounds, overlayPosition, panelHeight, panelWidth } from './geometry.ts'
import { mainWindowOpenRequest } from './open-request.ts'
import { OutsidePages } from './outside-pages.ts'
import { revivePage } from './revive-page.ts'
import type { WindowFactory } from './window-factory.ts'
import { addZoomKeys } from './zoom-keys.ts'

const logger = createLogger('[WINDOWS]:')
const REFOCUS_MAIN = 'refocusMain=true'

export interface WindowServices {
  readonly app: App
  readonly windows: WindowFactory
  readonly dock: DockVisibility
  readonly screen: Screen
  readonly shell: Shell
  readonly systemPreferences: SystemPreferences
  readonly settings: {
    getLocalSettings(): LocalAppSettings
    getThemeBackground(): string
  }
  readonly platform: NodeJS.Platform
  readonly translate: (key: string) => string
}

const exists = (window: BrowserWindow | null): window is BrowserWindow =>
  window !== null && !window.isDestroyed()

/** One failing callback must not keep the others from running: one of them lets go of held keys. */
const runAll = (callbacks: readonly (() => void)[]): void => {
  for (const callback of callbacks) {
    try {
      callback()
    } catch (error) {
      reportProblem({ message: 'A callback of a window failed', error })
    }
  }
}

/**
 * Owns the four windows, at most one of each kind: the main window, the panel, the command feed and the
 * in-app browser. All of them show the same page, and the route behind "#" decides what it is.
 */
export class WindowManagementService {
  mainWindow: MainWindow | null = null
  panelWindow: PanelWindow | null = null
  commandWindow: CommandWindow | null = null
  browserWindow: BrowserWindow | null = null

  /** Run when the panel begins to close. */
  readonly panelWindowCloseHandlers: (() => void)[] = []
  /** Run each time a new panel can be shown. */
  readonly panelReadyHandlers: (() => void)[] = []
  onBrowserWindowCreated: ((window: BrowserWindow) => void) | null = null
  onBrowserWindowResize: (() => void) | null = null
  onBrowserWindowClosed: (() => void) | null = null

  readonly panelWidth = panelWidth
  readonly panelHeight = panelHeight

  private isQuitting = false
  private isSigningOut = false
  private readonly outsidePages = new OutsidePages()
  private readonly services: WindowServices

  constructor(services: WindowServices) {
    this.services = services
  }

  /** Creates the main window; whoever asked for it shows it. */
  initializeWindows(): void {
    const { app, windows, settings, screen, platform } = this.services
    const { workArea } = screen.getPrimaryDisplay()
    const window = windows.main(app.getName(), settings.getThemeBackground(), workArea)
    this.mainWindow = window

    const { webContents } = window
    revivePage(webContents)
    this.outsidePages.follow(window)
    webContents.setWindowOpenHandler(({ url }) => {
      this.openFromMainWindow(url)
      return { action: 'deny' }
    })
    if (platform === 'win32') addZoomKeys(webContents)

    window.on('close', (event) => {
      if (this.isQuitting || !exists(this.panelWindow) || window.isMinimized()) return
      event.preventDefault()
      window.minimize()
    })
    window.on('closed', () => {
      this.closeAllWindows(false)
      this.mainWindow = null
      this.commandWindow = null
      this.panelWindow = null
      this.browserWindow = null
    })
    if (platform === 'darwin') window.once('ready-to-show', () => this.askForMacPermissions())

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
  }

  showMainWindow(): void {
    if (!exists(this.mainWindow)) return
    if (this.mainWindow.isMinimized()) this.mainWindow.restore()
    this.mainWindow.show()
    this.mainWindow.focus()
  }

  /** False when there is none. */
  showPanelWindow(): boolean {
    if (!exists(this.panelWindow)) return false
    this.panelWindow.show()
    this.panelWindow.focus()
    return true
  }

  createPanelWindow(route: string): void {
    const refocusMain = route.includes(REFOCUS_MAIN)
    if (exists(this.panelWindow)) {
      this.showPanelWindow()
      if (this.panelWindow.webContents.getURL().includes(route)) return
      this.load(this.panelWindow, route)
      if (refocusMain) this.showMainWindow()
      return
    }

    this.isSigningOut = false
    const { windows, screen, platform, translate } = this.services
    const { height } = screen.getPrimaryDisplay().workArea
    const { windowX: x, windowY: y } = this.getOverlayWindowPosition('top-right', panelWidth, height)
    const panel = windows.panel(translate('common:panel.title'), { x, y }, height)
    this.panelWindow = panel

    revivePage(panel.webContents)
    this.keepTitle(panel)
    panel.webContents.setWindowOpenHandler(({ url }) => {
      this.openFromPanel(url)
      return { action: 'deny' }
    })
    if (platform === 'win32') addZoomKeys(panel.webContents)
    panel.setAlwaysOnTop(true, 'screen-saver')
    this.showOnAllWorkspacesAndFullScreen(panel)
    panel.setIgnoreMouseEvents(true)
    this.handlePanelPositionChange()

    followDisplays(screen, panel, () => this.handlePanelPositionChange())

    panel.once('ready-to-show', () => {
      if (refocusMain) {
        // It came by itself and takes the keyboard from nobody: people may be in another program by now.
        panel.setIgnoreMouseEvents(true, { forward: true })
        panel.showInactive()
      } else panel.show()
      runAll(this.panelReadyHandlers)
    })
    panel.on('close', () => runAll(this.panelWindowCloseHandlers))
    panel.on('closed', () => {
      if (this.panelWindow === panel) this.panelWindow = null
      if (!this.isQuitting && !this.isSigningOut) this.forceQuit()
    })
    this.load(panel, route)
  }

  createCommandWindow(): void {
    if (exists(this.commandWindow)) return
    const { windows, settings, screen, translate } = this.services
    const { commandOverlayPosition } = settings.getLocalSettings()
    const [width, height] = [400, 320]
    const { windowX: x, windowY: y } = this.getOverlayWindowPosition(commandOverlayPosition, width, height)
    const feed = windows.commandFeed(translate('common:controlFeed'), { x, y }, width, height)
    this.commandWindow = feed

    revivePage(feed.webContents)
    this.keepTitle(feed)
    this.denyNewWindows(feed)
    feed.setAlwaysOnTop(true, 'screen-saver')
    this.showOnAllWorkspacesAndFullScreen(feed)
    feed.setIgnoreMouseEvents(true)
    followDisplays(screen, feed, () => this.placeCommandWindow(settings.getLocalSettings()))
    // Shown without activating it: the program that takes the person's words keeps the focus.
    feed.once('ready-to-show', () => feed.showInactive())
    feed.on('closed', () => {
      if (this.commandWindow === feed) this.commandWindow = null
    })
    this.load(feed, '/command-feed?noToolbar=true')
  }

  createBrowserWindow({ show = true }: { show?: boolean } = {}): void {
    if (exists(this.browserWindow)) {
      if (show) this.showBrowserWindow()
      return
    }
    const { windows, settings, translate } = this.services
    const title = translate('common:workspace.browser.windowTitle')
    const window = windows.browser(title, settings.getThemeBackground())
    this.browserWindow = window

    revivePage(window.webContents)
    this.keepTitle(window)
    this.denyNewWindows(window)
    if (show) window.once('ready-to-show', () => window.show())
    window.on('resize', () => this.onBrowserWindowResize?.())
    window.on('closed', () => {
      this.onBrowserWindowClosed?.()
      if (this.browserWindow === window) this.browserWindow = null
    })
    this.load(window, '/browser-window')
    this.onBrowserWindowCreated?.(window)
  }

  showBrowserWindow(): void {
    if (!exists(this.browserWindow)) return
    this.browserWindow.show()
    this.browserWindow.focus()
  }

  hideBrowserWindow(): void {
    if (exists(this.browserWindow)) this.browserWindow.hide()
  }

  isBrowserWindowVisible(): boolean {
    return exists(this.browserWindow) && this.browserWindow.isVisible()
  }

  /** Why the sign-in page couldn't be shown; whoever asks first gets it. */
  takeSignInFailure(): SignInLoadFailure | null {
    return this.outsidePages.takeSignInFailure()
  }

  handlePanelPositionChange(): void {
    if (!exists(this.panelWindow)) return
    const { settings, screen } = this.services
    const { panelPosition } = settings.getLocalSettings()
    this.panelWindow.setBounds(dockedPanelBounds(panelPosition, screen.getPrimaryDisplay().workArea))
  }

  moveCommandOverlayWindow(settings: Partial<LocalAppSettings>): void {
    if (!exists(this.commandWindow)) return
    this.commandWindow.setOpacity(settings.commandOverlayOpacity ?? 0.7)
    this.placeCommandWindow(settings)
    if (exists(this.mainWindow)) this.mainWindow.focus()
  }

  /** Hides a window where it stands, still running, or brings it back. */
  toggleWindowVisibility(window: BrowserWindow): void {
    if (window.getOpacity() > 0) {
      window.setOpacity(0)
      this.showOnAllWorkspacesAndFullScreen(window)
      window.setIgnoreMouseEvents(true)
      window.setFocusable(false)
      return
    }
    window.setOpacity(1)
    window.setAlwaysOnTop(false)
    window.setIgnoreMouseEvents(false)
    window.setFocusable(true)
    window.moveTop()
    this.services.app.focus({ steal: true })
    window.focus()
    window.setVisibleOnAllWorkspaces(false)
  }

  showOnAllWorkspacesAndFullScreen(window: BrowserWindow): void {
    this.services.dock.runWhileHidden(() => {
      if (!window.isDestroyed())
        window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true })
    })
  }

  getOverlayWindowPosition(
    position: ScreenPosition,
    width: number,
    height: number,
  ): { windowX: number; windowY: number } {
    return overlayPosition(position, width, height, this.services.screen.getPrimaryDisplay().workArea)
  }

  openWebLinkExternally(url: string): boolean {
    if (!isWebAddress(url)) return false
    this.services.shell.openExternal(url).catch((error: unknown) => {
      logger.error("The system's browser could not be opened", error)
    })
    return true
  }

  blurApp(): void {
    if (this.services.platform !== 'darwin') return
    if (exists(this.panelWindow)) this.panelWindow.blur()
    if (exists(this.mainWindow)) this.mainWindow.blur()
    this.services.app.hide()
  }

  forceQuit(): void {
    this.isQuitting = true
    this.services.app.quit()
  }

  setQuitting(isQuitting: boolean): void {
    this.isQuitting = isQuitting
  }

  setSigningOut(isSigningOut: boolean): void {
    this.isSigningOut = isSigningOut
  }

  closeAllWindows(mainWindowToo = true): void {
    const others = [this.commandWindow, this.panelWindow, this.browserWindow]
    for (const window of mainWindowToo ? [this.mainWindow, ...others] : others) {
      try {
        if (exists(window)) window.close()
      } catch (error) {
        logger.error('Failed to close window', error)
      }
    }
  }

  /** It is placed as if it had the size of the settings, and keeps its own. */
  private placeCommandWindow(settings: Partial<LocalAppSettings>): void {
    if (!exists(this.commandWindow)) return
    const { commandOverlayPosition = 'bottom-right' } = settings
    const { commandOverlayWidth = 400, commandOverlayHeight = 320 } = settings
    const { windowX, windowY } = this.getOverlayWindowPosition(
      commandOverlayPosition,
      commandOverlayWidth,
      commandOverlayHeight,
    )
    this.commandWindow.setPosition(windowX, windowY)
  }

  private load(window: BrowserWindow, route: string): void {
    window.loadURL(`${ENTRY_URL}#${route}`).catch((error: NodeJS.ErrnoException) => {
      if (error.code !== 'ERR_ABORTED') logger.error('A window could not show its page', error)
    })
  }

  /** The window keeps the title that it was created with, and tells its page for screen readers. */
  private keepTitle(window: BrowserWindow): void {
    const title = window.getTitle()
    window.on('page-title-updated', (event) => event.preventDefault())
    window.webContents.on('did-finish-load', () => sendToRenderer(window, 'shell-window-title', title))
  }

  private denyNewWindows(window: BrowserWindow): void {
    window.webContents.setWindowOpenHandler(({ url }) => {
      this.openWebLinkExternally(url)
      return { action: 'deny' }
    })
  }

  private openFromMainWindow(url: string): void {
    const request = mainWindowOpenRequest(url, exists(this.panelWindow))
    if (request?.show === 'browser') this.openWebLinkExternally(url)
    // An outside page that the window shows for now must not steer the interface.
    else if (!isOwnPage(url) || !isOwnPage(this.mainWindow?.webContents.getURL() ?? '')) return
    else if (request?.show === 'panel') this.createPanelWindow(request.route)
    else if (request?.show === 'command-feed') this.createCommandWindow()
  }

  /** Links in the panel may come from a language model: they lead to the browser or into the interface. */
  private openFromPanel(url: string): void {
    if (this.openWebLinkExternally(url) || !isOwnPage(url)) return
    const route = new URL(url).hash.slice(1)
    if (route) sendToRenderer(this.mainWindow, 'shell-navigate', route)
    this.showMainWindow()
  }

  private askForMacPermissions(): void {
    const { dock, systemPreferences } = this.services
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
}
