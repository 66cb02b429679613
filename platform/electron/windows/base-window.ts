import { EventEmitter } from 'node:events'
import { colourOf } from '../desktop/colour.ts'
import type { Area } from '../desktop/desktop.ts'
import { Frame, type SizeLimits } from '../desktop/frame.ts'
import { eventWith } from '../lib/event.ts'
import { runtime } from '../runtime.ts'
import { ContentView } from './content-view.ts'
import {
  type BrowserWindowOptions,
  centred,
  firstBounds,
  hasTitleBar,
  limitsOf,
  unlimited,
} from './options.ts'

/** A window as the desktop sees it: its place, its states, its title. What it shows is up to others. */
export abstract class BaseWindow extends EventEmitter {
  protected readonly options: BrowserWindowOptions
  protected readonly frame: Frame
  readonly contentView: ContentView
  #title: string
  #limits: SizeLimits
  #normalBounds: Area
  #lastBounds: Area
  #opacity: number
  #isMaximized = false
  #isFullScreen = false
  #isFocused = false
  #isOnAllWorkspaces = false
  #isFocusable: boolean
  #isResizable: boolean

  constructor(options: BrowserWindowOptions) {
    super()
    if (!runtime.isReady) throw new Error('Cannot create BrowserWindow before app is ready')
    this.options = options
    this.#title = options.title ?? runtime.name
    this.#opacity = options.opacity ?? 1
    this.#isFocusable = options.focusable ?? true
    this.#isResizable = options.resizable ?? true
    this.#limits = limitsOf(options)
    this.#normalBounds = firstBounds(options)
    this.#lastBounds = this.#normalBounds
    this.frame = new Frame(runtime.desktop, {
      bounds: this.#normalBounds,
      programName: runtime.name,
      background: colourOf(options.backgroundColor),
      isDecorated: hasTitleBar(options),
    })
    this.contentView = new ContentView(this.frame, () => this.layOut())
    this.#applyOptions()
    this.#followFrame()
  }

  abstract close(): void
  /** Called when the window has another size. */
  protected abstract layOut(): void
  /** Called when the window can be seen again, or no longer. */
  protected abstract setSeen(seen: boolean): void

  show(): void {
    this.#show(true)
  }

  showInactive(): void {
    this.#show(false)
  }

  hide(): void {
    if (!this.frame.isShown) return
    this.frame.hide()
    this.#tellSeen(false)
    this.emit('hide')
  }

  isVisible(): boolean {
    return this.frame.isShown
  }

  focus(): void {
    this.frame.activate()
  }

  blur(): void {
    this.frame.deactivate()
  }

  isFocused(): boolean {
    return this.#isFocused
  }

  minimize(): void {
    this.frame.minimize()
  }

  restore(): void {
    if (this.isMinimized()) this.frame.restore()
    else if (this.#isMaximized) this.unmaximize()
  }

  isMinimized(): boolean {
    return this.frame.isMinimized
  }

  maximize(): void {
    this.frame.setMaximized(true)
    this.show()
  }

  unmaximize(): void {
    this.frame.setMaximized(false)
  }

  isMaximized(): boolean {
    return this.#isMaximized
  }

  isNormal(): boolean {
    return !this.isMaximized() && !this.isMinimized() && !this.isFullScreen()
  }

  setFullScreen(full: boolean): void {
    this.frame.setStates(full, '_NET_WM_STATE_FULLSCREEN')
  }

  isFullScreen(): boolean {
    return this.#isFullScreen
  }

  getBounds(): Area {
    return { ...this.frame.bounds }
  }

  getNormalBounds(): Area {
    return { ...this.#normalBounds }
  }

  setBounds(bounds: Partial<Area>): void {
    const { x, y, width, height } = { ...this.frame.bounds, ...bounds }
    const { minWidth, minHeight, maxWidth, maxHeight } = this.#limits
    this.frame.setBounds({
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
    const { width, height } = this.frame.bounds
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
    const { x, y } = this.frame.bounds
    return [x, y]
  }

  setPosition(x: number, y: number): void {
    this.setBounds({ x, y })
  }

  center(): void {
    this.setBounds(centred(this.frame.bounds))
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
    this.frame.setResizable(resizable)
  }

  isResizable(): boolean {
    return this.#isResizable
  }

  isMinimizable(): boolean {
    return this.options.minimizable ?? true
  }

  isMaximizable(): boolean {
    return this.options.maximizable ?? true
  }

  isClosable(): boolean {
    return this.options.closable ?? true
  }

  setAlwaysOnTop(onTop: boolean, _level?: string, _relativeLevel?: number): void {
    const changes = onTop !== this.isAlwaysOnTop()
    this.frame.setStates(onTop, '_NET_WM_STATE_ABOVE')
    if (changes) this.emit('always-on-top-changed', eventWith({}), onTop)
  }

  isAlwaysOnTop(): boolean {
    return this.frame.has('_NET_WM_STATE_ABOVE')
  }

  moveTop(): void {
    this.frame.raise()
  }

  setSkipTaskbar(skip: boolean): void {
    this.frame.setStates(skip, '_NET_WM_STATE_SKIP_TASKBAR', '_NET_WM_STATE_SKIP_PAGER')
  }

  setVisibleOnAllWorkspaces(visible: boolean, _options?: object): void {
    this.#isOnAllWorkspaces = visible
    this.frame.setOnAllDesktops(visible)
  }

  isVisibleOnAllWorkspaces(): boolean {
    return this.#isOnAllWorkspaces
  }

  setFocusable(focusable: boolean): void {
    this.#isFocusable = focusable
    this.frame.setTakesFocus(focusable)
  }

  isFocusable(): boolean {
    return this.#isFocusable
  }

  setOpacity(opacity: number): void {
    this.#opacity = Math.min(1, Math.max(0, opacity))
    this.frame.setOpacity(this.#opacity)
  }

  getOpacity(): number {
    return this.#opacity
  }

  hasShadow(): boolean {
    return this.options.hasShadow ?? true
  }

  setTitle(title: string): void {
    this.#title = title
    this.frame.setTitle(title)
  }

  getTitle(): string {
    return this.#title
  }

  flashFrame(flash: boolean): void {
    this.frame.setStates(flash, '_NET_WM_STATE_DEMANDS_ATTENTION')
  }

  /** Windows here have no menu, so there is nothing to take away. */
  removeMenu(): void {}

  getNativeWindowHandle(): Buffer {
    const handle = Buffer.alloc(4)
    handle.writeUInt32LE(this.frame.id)
    return handle
  }

  protected toggleMaximized(): void {
    if (!this.isMaximizable()) return
    if (this.#isMaximized) this.unmaximize()
    else this.maximize()
  }

  protected destroyFrame(): void {
    runtime.desktop.off('left', this.#followLeft).off('active', this.#followActive)
    this.contentView.destroy()
    this.frame.destroy()
  }

  #applyOptions(): void {
    const { alwaysOnTop, skipTaskbar, fullscreen } = this.options
    this.frame.setTitle(this.#title)
    this.frame.setLimits(this.#limits)
    if (!this.#isResizable) this.frame.setResizable(false)
    if (!this.#isFocusable) this.frame.setTakesFocus(false)
    if (this.#opacity !== 1) this.frame.setOpacity(this.#opacity)
    if (alwaysOnTop) this.frame.setStates(true, '_NET_WM_STATE_ABOVE')
    if (skipTaskbar) this.setSkipTaskbar(true)
    if (fullscreen) this.setFullScreen(true)
  }

  #followFrame(): void {
    this.frame.on('closeWanted', () => this.close())
    this.frame.on('bounds', (bounds) => {
      const { width, height } = this.#lastBounds
      const isResized = bounds.width !== width || bounds.height !== height
      this.#lastBounds = bounds
      if (this.isNormal()) this.#normalBounds = bounds
      this.layOut()
      this.emit(isResized ? 'resize' : 'move')
    })
    this.frame.on('minimized', (minimized) => {
      this.#tellSeen(!minimized)
      this.emit(minimized ? 'minimize' : 'restore')
    })
    this.frame.on('maximized', (maximized) => {
      this.#isMaximized = maximized
      this.emit(maximized ? 'maximize' : 'unmaximize')
    })
    this.frame.on('fullScreen', (full) => {
      this.#isFullScreen = full
      this.emit(full ? 'enter-full-screen' : 'leave-full-screen')
    })
    runtime.desktop.on('left', this.#followLeft).on('active', this.#followActive)
  }

  readonly #followLeft = (left: number): void => {
    if (left === this.frame.id) this.#tellFocus(false)
  }

  readonly #followActive = (active: number): void => this.#tellFocus(active === this.frame.id)

  #tellFocus(isFocused: boolean): void {
    if (isFocused === this.#isFocused) return
    this.#isFocused = isFocused
    this.emit(isFocused ? 'focus' : 'blur')
    runtime.events.emit(isFocused ? 'window-focus' : 'window-blur', this)
  }

  #show(activate: boolean): void {
    const wasShown = this.frame.isShown
    if (this.isMinimized()) this.frame.restore()
    this.frame.show(activate)
    if (wasShown) return
    this.#tellSeen(true)
    this.emit('show')
  }

  #tellSeen(seen: boolean): void {
    this.setSeen(seen)
    this.contentView.setSeen(seen)
  }

  #setLimits(limits: SizeLimits): void {
    this.#limits = limits
    this.frame.setLimits(limits)
  }
}
