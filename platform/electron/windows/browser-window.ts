import { EventEmitter } from 'node:events'
import type { WebPreferences } from '../contents/page-settings.ts'
import { WebContents } from '../contents/web-contents.ts'
import { colourOf } from '../desktop/colour.ts'
import type { Area } from '../desktop/desktop.ts'
import { Frame } from '../desktop/frame.ts'
import { TitleButtons } from '../desktop/title-buttons.ts'
import { eventWith } from '../lib/event.ts'
import type { NativeImage } from '../lib/native-image.ts'
import { runtime } from '../runtime.ts'
import { PageWindow } from './page-window.ts'

interface TitleBarOverlay {
  readonly color?: string
  readonly symbolColor?: string
  readonly height?: number
}

export interface BrowserWindowOptions {
  readonly width?: number
  readonly height?: number
  readonly x?: number
  readonly y?: number
  readonly minWidth?: number
  readonly minHeight?: number
  readonly maxWidth?: number
  readonly maxHeight?: number
  readonly center?: boolean
  readonly useContentSize?: boolean
  readonly show?: boolean
  readonly paintWhenInitiallyHidden?: boolean
  readonly title?: string
  readonly frame?: boolean
  readonly titleBarStyle?: 'default' | 'hidden' | 'hiddenInset' | 'customButtonsOnHover'
  readonly titleBarOverlay?: TitleBarOverlay | boolean
  readonly backgroundColor?: string
  readonly transparent?: boolean
  readonly hasShadow?: boolean
  readonly opacity?: number
  readonly alwaysOnTop?: boolean
  readonly skipTaskbar?: boolean
  readonly focusable?: boolean
  readonly resizable?: boolean
  readonly movable?: boolean
  readonly minimizable?: boolean
  readonly maximizable?: boolean
  readonly closable?: boolean
  readonly fullscreen?: boolean
  readonly fullscreenable?: boolean
  readonly autoHideMenuBar?: boolean
  readonly webPreferences?: WebPreferences
}

const windows = new Map<number, BrowserWindow>()
let nextId = 1

/** A page gets this long to end by itself before its window is closed over its head. */
const closingTime = 5000
const unlimited = 0x7fff

export class BrowserWindow extends EventEmitter {
  readonly id = nextId++
  readonly webContents: WebContents
  readonly #options: BrowserWindowOptions
  readonly #frame: Frame
  readonly #page: PageWindow
  readonly #stopListening: () => void
  #buttons: TitleButtons | undefined
  #title: string
  #normalBounds: Area
  #lastBounds: Area
  #opacity: number
  #isDestroyed = false
  #isMaximized = false
  #isFullScreen = false
  #isFocused = false
  #isOnAllWorkspaces = false
  #isFocusable: boolean
  #isResizable: boolean
  #backgroundColor: string
  #limits: { minWidth: number; minHeight: number; maxWidth: number; maxHeight: number }
  #closing: NodeJS.Timeout | undefined

  constructor(options: BrowserWindowOptions = {}) {
    super()
    if (!runtime.isReady) throw new Error('Cannot create BrowserWindow before app is ready')
    const { desktop } = runtime
    this.#options = options
    this.#title = options.title ?? runtime.name
    this.#opacity = options.opacity ?? 1
    this.#isFocusable = options.focusable ?? true
    this.#isResizable = options.resizable ?? true
    this.#backgroundColor = options.backgroundColor ?? '#FFFFFF'
    this.#limits = {
      minWidth: options.minWidth ?? 0,
      minHeight: options.minHeight ?? 0,
      maxWidth: options.maxWidth ?? unlimited,
      maxHeight: options.maxHeight ?? unlimited,
    }
    this.#normalBounds = firstBounds(options)
    this.#lastBounds = this.#normalBounds
    const hasTitleBar = (options.titleBarStyle ?? 'default') === 'default'
    this.#frame = new Frame(desktop, {
      bounds: this.#normalBounds,
      programName: runtime.name,
      background: colourOf(this.#backgroundColor),
      isDecorated: options.frame !== false && hasTitleBar,
    })
    this.webContents = new WebContents(options.webPreferences ?? {}, {
      startMove: (x, y) => {
        if (this.isNormal() && this.#options.movable !== false) this.#frame.startMove(x, y)
      },
      toggleMaximized: () => this.#toggleMaximized(),
      activate: () => this.focus(),
      setZoom: (factor) => this.#page.setZoom(factor),
    })
    this.#page = new PageWindow(
      this.#frame,
      this.webContents,
      options.webPreferences?.backgroundThrottling === false,
    )
    this.#applyOptions()
    this.#stopListening = this.#listen()
    windows.set(this.id, this)
    runtime.events.emit('window-created', this)
    const opened = this.#page.open({ embedded: () => this.#layOut(), closed: () => this.#finish() })
    opened.catch((error: unknown) => {
      if (this.#isDestroyed) return
      console.error('[BrowserWindow] The browser opened no page:', error)
      this.destroy()
    })
    if (options.show !== false) this.show()
  }

  static getAllWindows(): BrowserWindow[] {
    return [...windows.values()]
  }

  static getFocusedWindow(): BrowserWindow | null {
    return BrowserWindow.getAllWindows().find((window) => window.isFocused()) ?? null
  }

  static fromId(id: number): BrowserWindow | null {
    return windows.get(id) ?? null
  }

  static fromWebContents(contents: { readonly id: number }): BrowserWindow | null {
    return BrowserWindow.getAllWindows().find(({ webContents }) => webContents.id === contents.id) ?? null
  }

  loadURL(url: string, options?: { httpReferrer?: string }): Promise<void> {
    return this.webContents.loadURL(url, options)
  }

  loadFile(path: string): Promise<void> {
    return this.webContents.loadFile(path)
  }

  reload(): void {
    this.webContents.reload()
  }

  capturePage(area?: Area): Promise<NativeImage> {
    return this.webContents.capturePage(area)
  }

  close(): void {
    if (this.#isDestroyed) return
    const event = eventWith({})
    this.emit('close', event)
    if (event.defaultPrevented) {
      runtime.events.emit('close-prevented')
      return
    }
    this.#page.close(this.webContents.isCrashed() || !this.webContents.getURL())
    this.#closing ??= setTimeout(() => this.destroy(), closingTime)
  }

  destroy(): void {
    if (this.#isDestroyed) return
    this.#page.close(true)
    this.#finish()
  }

  isDestroyed(): boolean {
    return this.#isDestroyed
  }

  show(): void {
    this.#show(true)
  }

  showInactive(): void {
    this.#show(false)
  }

  hide(): void {
    if (!this.#frame.isShown) return
    this.#frame.hide()
    this.#page.setSeen(false)
    this.emit('hide')
  }

  isVisible(): boolean {
    return this.#frame.isShown
  }

  focus(): void {
    this.#frame.activate()
  }

  blur(): void {
    this.#frame.deactivate()
  }

  isFocused(): boolean {
    return this.#isFocused
  }

  minimize(): void {
    this.#frame.minimize()
  }

  restore(): void {
    if (this.isMinimized()) this.#frame.restore()
    else if (this.#isMaximized) this.unmaximize()
  }

  isMinimized(): boolean {
    return this.#frame.isMinimized
  }

  maximize(): void {
    this.#frame.setMaximized(true)
    this.show()
  }

  unmaximize(): void {
    this.#frame.setMaximized(false)
  }

  isMaximized(): boolean {
    return this.#isMaximized
  }

  isNormal(): boolean {
    return !this.isMaximized() && !this.isMinimized() && !this.isFullScreen()
  }

  setFullScreen(full: boolean): void {
    this.#frame.setStates(full, '_NET_WM_STATE_FULLSCREEN')
  }

  isFullScreen(): boolean {
    return this.#isFullScreen
  }

  getBounds(): Area {
    return { ...this.#frame.bounds }
  }

  getContentBounds(): Area {
    return this.getBounds()
  }

  getNormalBounds(): Area {
    return { ...this.#normalBounds }
  }

  setBounds(bounds: Partial<Area>): void {
    const { x, y, width, height } = { ...this.#frame.bounds, ...bounds }
    const { minWidth, minHeight, maxWidth, maxHeight } = this.#limits
    this.#frame.setBounds({
      x: Math.round(x),
      y: Math.round(y),
      width: Math.max(1, minWidth, Math.min(maxWidth, Math.round(width))),
      height: Math.max(1, minHeight, Math.min(maxHeight, Math.round(height))),
    })
  }

  setContentBounds(bounds: Area): void {
    this.setBounds(bounds)
  }

  getSize(): number[] {
    const { width, height } = this.#frame.bounds
    return [width, height]
  }

  setSize(width: number, height: number): void {
    this.setBounds({ width, height })
  }

  getContentSize(): number[] {
    return this.getSize()
  }

  setContentSize(width: number, height: number): void {
    this.setBounds({ width, height })
  }

  getPosition(): number[] {
    const { x, y } = this.#frame.bounds
    return [x, y]
  }

  setPosition(x: number, y: number): void {
    this.setBounds({ x, y })
  }

  center(): void {
    this.setBounds(centred(this.#frame.bounds))
  }

  getMinimumSize(): number[] {
    return [this.#limits.minWidth, this.#limits.minHeight]
  }

  setMinimumSize(minWidth: number, minHeight: number): void {
    this.#setLimits({ ...this.#limits, minWidth, minHeight })
  }

  getMaximumSize(): number[] {
    const { maxWidth, maxHeight } = this.#limits
    return [maxWidth, maxHeight].map((limit) => (limit === unlimited ? 0 : limit))
  }

  setMaximumSize(maxWidth: number, maxHeight: number): void {
    this.#setLimits({ ...this.#limits, maxWidth: maxWidth || unlimited, maxHeight: maxHeight || unlimited })
  }

  setResizable(resizable: boolean): void {
    this.#isResizable = resizable
    this.#frame.setResizable(resizable)
  }

  isResizable(): boolean {
    return this.#isResizable
  }

  isMinimizable(): boolean {
    return this.#options.minimizable ?? true
  }

  isMaximizable(): boolean {
    return this.#options.maximizable ?? true
  }

  isClosable(): boolean {
    return this.#options.closable ?? true
  }

  setAlwaysOnTop(onTop: boolean, _level?: string, _relativeLevel?: number): void {
    const changes = onTop !== this.isAlwaysOnTop()
    this.#frame.setStates(onTop, '_NET_WM_STATE_ABOVE')
    if (changes) this.emit('always-on-top-changed', eventWith({}), onTop)
  }

  isAlwaysOnTop(): boolean {
    return this.#frame.has('_NET_WM_STATE_ABOVE')
  }

  moveTop(): void {
    this.#frame.raise()
  }

  setSkipTaskbar(skip: boolean): void {
    this.#frame.setStates(skip, '_NET_WM_STATE_SKIP_TASKBAR', '_NET_WM_STATE_SKIP_PAGER')
  }

  setVisibleOnAllWorkspaces(visible: boolean, _options?: object): void {
    this.#isOnAllWorkspaces = visible
    this.#frame.setOnAllDesktops(visible)
  }

  isVisibleOnAllWorkspaces(): boolean {
    return this.#isOnAllWorkspaces
  }

  setFocusable(focusable: boolean): void {
    this.#isFocusable = focusable
    this.#frame.setTakesFocus(focusable)
  }

  isFocusable(): boolean {
    return this.#isFocusable
  }

  setIgnoreMouseEvents(ignore: boolean, options?: { forward?: boolean }): void {
    this.#frame.setTakesPointer(!ignore)
    runtime.desktop.off('pointer', this.#followPointer)
    if (ignore && options?.forward) runtime.desktop.on('pointer', this.#followPointer)
  }

  readonly #followPointer = (x: number, y: number): void => {
    if (this.isVisible()) this.#page.movePointer(x, y)
  }

  setOpacity(opacity: number): void {
    this.#opacity = Math.min(1, Math.max(0, opacity))
    this.#frame.setOpacity(this.#opacity)
  }

  getOpacity(): number {
    return this.#opacity
  }

  setBackgroundColor(color: string): void {
    this.#backgroundColor = color
    this.#frame.setBackground(colourOf(color))
    this.#paintBackground()
  }

  getBackgroundColor(): string {
    return this.#backgroundColor
  }

  hasShadow(): boolean {
    return this.#options.hasShadow ?? true
  }

  setTitle(title: string): void {
    this.#title = title
    this.#frame.setTitle(title)
  }

  getTitle(): string {
    return this.#title
  }

  setTitleBarOverlay(options: TitleBarOverlay): void {
    const overlay = { ...overlayOf(this.#options), ...options }
    this.#buttons?.change(buttonsLook(overlay))
    this.#layOut()
  }

  flashFrame(flash: boolean): void {
    this.#frame.setStates(flash, '_NET_WM_STATE_DEMANDS_ATTENTION')
  }

  /** Windows here have no menu, so there is nothing to take away. */
  removeMenu(): void {}

  getNativeWindowHandle(): Buffer {
    const handle = Buffer.alloc(4)
    handle.writeUInt32LE(this.#frame.id)
    return handle
  }

  #applyOptions(): void {
    const { titleBarStyle = 'default', titleBarOverlay, frame } = this.#options
    this.#frame.setTitle(this.#title)
    this.#frame.setLimits(this.#limits)
    if (!this.#isResizable) this.#frame.setResizable(false)
    if (!this.#isFocusable) this.#frame.setTakesFocus(false)
    if (this.#opacity !== 1) this.#frame.setOpacity(this.#opacity)
    if (this.#options.alwaysOnTop) this.#frame.setStates(true, '_NET_WM_STATE_ABOVE')
    if (this.#options.skipTaskbar) this.setSkipTaskbar(true)
    if (this.#options.fullscreen) this.setFullScreen(true)
    if (this.#options.backgroundColor && !this.#options.transparent) this.#paintBackground()
    if (titleBarOverlay && (frame === false || titleBarStyle !== 'default'))
      this.#buttons = new TitleButtons(
        runtime.desktop,
        this.#frame.id,
        buttonsLook(overlayOf(this.#options)),
        (button) => {
          if (button === 'close') this.close()
          else if (button === 'minimize') this.minimize()
          else this.#toggleMaximized()
        },
      )
    this.#layOut()
  }

  #listen(): () => void {
    const { desktop } = runtime
    this.#frame.on('closeWanted', () => this.close())
    this.#frame.on('bounds', (bounds) => {
      const { width, height } = this.#lastBounds
      const isResized = bounds.width !== width || bounds.height !== height
      this.#lastBounds = bounds
      if (this.isNormal()) this.#normalBounds = bounds
      this.#layOut()
      if (isResized) this.emit('resize')
      else this.emit('move')
    })
    this.#frame.on('minimized', (minimized) => {
      this.#page.setSeen(!minimized)
      this.emit(minimized ? 'minimize' : 'restore')
    })
    this.#frame.on('maximized', (maximized) => {
      this.#isMaximized = maximized
      this.emit(maximized ? 'maximize' : 'unmaximize')
    })
    this.#frame.on('fullScreen', (full) => {
      this.#isFullScreen = full
      this.#buttons?.setShown(!full)
      this.emit(full ? 'enter-full-screen' : 'leave-full-screen')
    })
    this.webContents.on('page-title-updated', (_event, title: string, isExplicit: boolean) => {
      const event = eventWith({})
      this.emit('page-title-updated', event, title, isExplicit)
      if (!event.defaultPrevented && title) this.setTitle(title)
    })
    this.webContents.once('-painted', () => this.emit('ready-to-show'))
    const followActive = (active: number) => {
      const isFocused = active === this.#frame.id
      if (isFocused === this.#isFocused) return
      this.#isFocused = isFocused
      this.emit(isFocused ? 'focus' : 'blur')
      runtime.events.emit(isFocused ? 'window-focus' : 'window-blur', this)
    }
    desktop.on('active', followActive)
    return () => {
      desktop.off('active', followActive)
      desktop.off('pointer', this.#followPointer)
    }
  }

  #show(activate: boolean): void {
    const wasShown = this.#frame.isShown
    if (this.isMinimized()) this.#frame.restore()
    this.#frame.show(activate)
    if (wasShown) return
    this.#page.setSeen(true)
    this.emit('show')
  }

  #toggleMaximized(): void {
    if (!this.isMaximizable()) return
    if (this.#isMaximized) this.unmaximize()
    else this.maximize()
  }

  #setLimits(limits: { minWidth: number; minHeight: number; maxWidth: number; maxHeight: number }): void {
    this.#limits = limits
    this.#frame.setLimits(limits)
  }

  #layOut(): void {
    this.#page.layOut()
    this.#buttons?.place(this.#frame.bounds.width)
  }

  #paintBackground(): void {
    const colour = colourOf(this.#backgroundColor)
    const rgba = { r: colour >> 16, g: (colour >> 8) & 0xff, b: colour & 0xff, a: 1 }
    this.webContents.set('background', 'Emulation.setDefaultBackgroundColorOverride', { color: rgba })
  }

  #finish(): void {
    if (this.#isDestroyed) return
    this.#isDestroyed = true
    clearTimeout(this.#closing)
    windows.delete(this.id)
    this.#stopListening()
    this.#buttons?.destroy()
    this.#frame.destroy()
    this.webContents.destroy()
    this.emit('closed')
    runtime.events.emit('window-closed', windows.size)
  }
}

const firstBounds = (options: BrowserWindowOptions): Area => {
  const { width = 800, height = 600, x, y } = options
  const size = { width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) }
  if (x === undefined || y === undefined || options.center) return { ...size, ...centred(size) }
  return { ...size, x: Math.round(x), y: Math.round(y) }
}

const centred = ({ width, height }: { width: number; height: number }): { x: number; y: number } => {
  const area = runtime.desktop.monitors[0]?.workArea ?? { x: 0, y: 0, width, height }
  return {
    x: Math.max(area.x, Math.round(area.x + (area.width - width) / 2)),
    y: Math.max(area.y, Math.round(area.y + (area.height - height) / 2)),
  }
}

const overlayOf = ({ titleBarOverlay }: BrowserWindowOptions): TitleBarOverlay =>
  typeof titleBarOverlay === 'object' ? titleBarOverlay : {}

const buttonsLook = ({ color, symbolColor = '#000000', height = 32 }: TitleBarOverlay) => ({
  colour: colourOf(color),
  symbolColour: colourOf(symbolColor),
  height,
})
