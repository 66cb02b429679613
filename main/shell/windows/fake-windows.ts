import { EventEmitter } from 'node:events'
import type { BrowserWindowConstructorOptions, Rectangle } from 'electron'
import { defaultLocalAppSettings, type LocalAppSettings } from '#shared/settings'
import { DockVisibility } from './behaviour/dock-visibility.ts'
import { WindowFactory, type WindowFactoryOptions } from './window-factory.ts'
import { WindowManagementService } from './window-management-service.ts'
import type { WindowServices } from './window-services.ts'

/** Windows that keep what was asked of them, so that tests can play the framework's part. */
class FakeContents extends EventEmitter {
  url = ''
  readonly loads: string[] = []
  readonly sent: unknown[][] = []
  failsNextLoad: Error | null = null
  reloads = 0
  zoomLevel = 0
  openWindow: (details: { url: string }) => unknown = () => undefined

  getURL = () => this.url
  isDestroyed = () => false
  isLoadingMainFrame = () => false
  send = (...message: unknown[]) => void this.sent.push(message)
  stop = () => undefined
  /** A page that hangs answers nothing. */
  isHanging = false
  reload = () => {
    this.reloads++
    this.isHanging = false
  }
  executeJavaScript = () => (this.isHanging ? new Promise(() => {}) : Promise.resolve(0))
  forcefullyCrashRenderer = () => this.emit('render-process-gone', {}, { reason: 'crashed', exitCode: 1 })
  getZoomLevel = () => this.zoomLevel
  getZoomFactor = () => 1.2 ** this.zoomLevel
  setZoomLevel = (level: number) => {
    this.zoomLevel = level
  }
  setWindowOpenHandler = (handler: (details: { url: string }) => unknown) => {
    this.openWindow = handler
  }

  async loadURL(url: string): Promise<void> {
    this.loads.push(url)
    const failure = this.failsNextLoad
    this.failsNextLoad = null
    if (failure) throw failure
    this.navigate(url)
  }

  navigate(url: string): void {
    this.emit('did-start-navigation', { url, isMainFrame: true, isSameDocument: false })
    this.url = url
    this.emit('did-navigate', {}, url)
  }
}

export class FakeWindow extends EventEmitter {
  readonly webContents = new FakeContents()
  readonly options: BrowserWindowConstructorOptions
  /** Calls that change how the window behaves, with their last arguments. */
  readonly state: Record<string, unknown[]> = {}
  shown = false
  /** Null until it is shown. */
  isActive: boolean | null = null
  focused = 0
  minimized = false
  destroyed = false

  constructor(options: BrowserWindowConstructorOptions) {
    super()
    this.options = options
    for (const name of [
      'setBounds',
      'setPosition',
      'setOpacity',
      'setAlwaysOnTop',
      'setIgnoreMouseEvents',
      'setShape',
      'setFocusable',
      'setVisibleOnAllWorkspaces',
      'removeMenu',
      'moveTop',
    ])
      Object.assign(this, {
        [name]: (...values: unknown[]) => {
          this.state[name] = values
        },
      })
  }

  loadURL = (url: string) => this.webContents.loadURL(url)
  isDestroyed = () => this.destroyed
  isMinimized = () => this.minimized
  isVisible = () => this.shown
  getTitle = () => this.options.title
  getOpacity = () => this.state.setOpacity?.[0] ?? 1
  show = (isActive = true) => {
    this.shown = true
    this.isActive = isActive
  }
  showInactive = () => this.show(false)
  hide = () => {
    this.shown = false
  }
  focus = () => void this.focused++
  minimize = () => {
    this.minimized = true
  }
  restore = () => {
    this.minimized = false
  }

  close(): void {
    let prevented = false
    const event = {
      preventDefault: () => {
        prevented = true
      },
    }
    this.emit('close', event)
    if (prevented || this.destroyed) return
    this.destroyed = true
    this.emit('closed')
  }
}

/** A window service on a screen of its own. */
export const createFakeDesktop = (firstLoadError: Error | null = null) => {
  const created: FakeWindow[] = []
  const opened: string[] = []
  const settings: LocalAppSettings = { ...defaultLocalAppSettings }
  const display = { workArea: { x: 0, y: 0, width: 1920, height: 1040 } as Rectangle }
  const screen = Object.assign(new EventEmitter(), { getPrimaryDisplay: () => display })
  const app = Object.assign(new EventEmitter(), {
    quits: 0,
    quit: () => void app.quits++,
    focus: () => undefined,
    getName: () => 'Norvanta',
  })
  class Recorded extends FakeWindow {
    constructor(options: BrowserWindowConstructorOptions) {
      super(options)
      this.webContents.failsNextLoad = firstLoadError
      created.push(this)
    }
  }
  const service = new WindowManagementService({
    app,
    windows: new WindowFactory({
      BrowserWindow: Recorded as unknown as WindowFactoryOptions['BrowserWindow'],
      preloadPath: '/preload.cjs',
      pageArguments: [],
      platform: 'win32',
      keyboardHandover: null,
    }),
    dock: new DockVisibility(undefined),
    screen,
    shell: { openExternal: async (url: string) => void opened.push(url) },
    settings: { getLocalSettings: () => settings, getThemeBackground: () => '#FAFAFA' },
    platform: 'win32',
    translate: (key: string) => key,
  } as unknown as WindowServices)

  const last = (): FakeWindow => {
    const window = created.at(-1)
    if (!window) throw new Error('No window was created')
    return window
  }
  return {
    service,
    app,
    opened,
    settings,
    display,
    screen,
    created,
    createMain: () => {
      service.initializeWindows()
      return last()
    },
    createPanel: (route = PANEL_ROUTE) => {
      service.createPanelWindow(route)
      return last()
    },
    last,
  }
}

export const PANEL_ROUTE = '/overlay/devices/7/panel?noToolbar=true'
