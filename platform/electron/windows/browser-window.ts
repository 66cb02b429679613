import { WebContents } from '../contents/web-contents.ts'
import { colourOf } from '../desktop/colour.ts'
import type { Area } from '../desktop/desktop.ts'
import type { RoundedArea } from '../desktop/rounded.ts'
import { TitleButtons } from '../desktop/title-buttons.ts'
import { eventWith } from '../lib/event.ts'
import type { NativeImage } from '../lib/native-image.ts'
import { runtime } from '../runtime.ts'
import type { PaintedArea } from '../wire/helper.ts'
import { BaseWindow } from './base-window.ts'
import { type BrowserWindowOptions, buttonsOf, hasTitleBar, type TitleBarOverlay } from './options.ts'
import { PageWindow } from './page-window.ts'

const windows = new Map<number, BrowserWindow>()
let nextId = 1

/** A page gets this long to end by itself before its window is closed over its head. */
const closingTime = 5000

/** A window that shows a page. */
export class BrowserWindow extends BaseWindow {
  readonly id = nextId++
  readonly webContents: WebContents
  readonly #page: PageWindow
  readonly #buttons: TitleButtons | undefined
  /** What a see-through page paints; undefined for a page that fills its window. */
  #painted: readonly RoundedArea[] | undefined
  #shape: readonly Area[] = []
  #backgroundColor: string
  #isDestroyed = false
  #closing: NodeJS.Timeout | undefined

  constructor(options: BrowserWindowOptions = {}) {
    super(options)
    this.#backgroundColor = options.backgroundColor ?? '#FFFFFF'
    this.webContents = new WebContents(options.webPreferences ?? {}, {
      startMove: (x, y) => {
        const zoom = this.webContents.getZoomFactor()
        if (this.isNormal() && options.movable !== false) this.frame.startMove(x * zoom, y * zoom)
      },
      toggleMaximized: () => this.toggleMaximized(),
      activate: () => this.frame.typeInto(this.frame.inside),
      setZoom: (factor) => this.#page.setZoom(factor),
      setAlwaysSeen: (isAlwaysSeen) => this.#page.setAlwaysSeen(isAlwaysSeen),
      close: (force) => (force ? this.destroy() : this.close()),
      ...(options.transparent && { setPainted: (areas) => this.#showOnly(areas) }),
    })
    // What is behind it shows through from the beginning.
    if (options.transparent) this.#showOnly([])
    const isAlwaysSeen = options.webPreferences?.backgroundThrottling === false
    this.#page = new PageWindow(this.frame, this.webContents, isAlwaysSeen)
    this.#buttons = this.#createButtons()
    if (options.backgroundColor && !options.transparent) this.#paintBackground()
    this.#followPage()
    windows.set(this.id, this)
    runtime.events.emit('window-created', this)
    const embedded = () => {
      this.contentView.raise()
      this.layOut()
    }
    const opened = this.#page.open({ embedded, closed: () => this.#finish() })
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

  /** The page that has the keyboard whenever the window has it. */
  get typedInto(): WebContents {
    return this.contentView.typedInto ?? this.webContents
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

  setIgnoreMouseEvents(ignore: boolean, options?: { forward?: boolean }): void {
    this.frame.setTakesPointer(!ignore)
    runtime.desktop.off('pointer', this.#followPointer)
    if (ignore && options?.forward) runtime.desktop.on('pointer', this.#followPointer)
  }

  /** Nothing else of the window is seen or takes the pointer. Without a part it is whole again. */
  setShape(areas: Area[]): void {
    this.#shape = areas
    this.#reshape()
  }

  setBackgroundColor(color: string): void {
    this.#backgroundColor = color
    this.frame.setBackground(colourOf(color))
    this.#paintBackground()
  }

  getBackgroundColor(): string {
    return this.#backgroundColor
  }

  setTitleBarOverlay(change: TitleBarOverlay): void {
    const look = buttonsOf(this.options, change)
    if (look) this.#buttons?.change(look)
    this.layOut()
  }

  protected layOut(): void {
    this.#page.layOut()
    this.#buttons?.place(this.frame.bounds.width)
  }

  protected setSeen(seen: boolean): void {
    this.#page.setSeen(seen)
  }

  readonly #followPointer = (x: number, y: number): void => {
    if (this.isVisible()) this.#page.movePointer(x, y)
  }

  /** The screen mixes no colours, so that a half see-through part, such as a shadow, isn't shown. */
  #showOnly(areas: readonly PaintedArea[]): void {
    const zoom = this.webContents.getZoomFactor()
    const scaled = ({ x, y, width, height, corners: [a, b, c, d] }: PaintedArea) => ({
      x: x * zoom,
      y: y * zoom,
      width: width * zoom,
      height: height * zoom,
      corners: [a * zoom, b * zoom, c * zoom, d * zoom] as const,
    })
    this.#painted = areas.map(scaled)
    this.#reshape()
  }

  #reshape(): void {
    this.frame.setShape(this.#painted, this.#shape)
  }

  #createButtons(): TitleButtons | undefined {
    const look = hasTitleBar(this.options) ? undefined : buttonsOf(this.options)
    if (!look) return undefined
    return new TitleButtons(runtime.desktop, this.frame.id, look, (button) => {
      if (button === 'close') this.close()
      else if (button === 'minimize') this.minimize()
      else this.toggleMaximized()
    })
  }

  #followPage(): void {
    this.webContents.on('page-title-updated', (_event, title: string, isExplicit: boolean) => {
      const event = eventWith({})
      this.emit('page-title-updated', event, title, isExplicit)
      if (!event.defaultPrevented && title) this.setTitle(title)
    })
    // The page wants to stay, and nobody has overruled it.
    this.webContents.on('-stays', () => {
      clearTimeout(this.#closing)
      this.#closing = undefined
    })
    this.webContents.once('-painted', () => this.emit('ready-to-show'))
    this.frame.on('fullScreen', (full) => this.#buttons?.setShown(!full))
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
    runtime.desktop.off('pointer', this.#followPointer)
    this.#buttons?.destroy()
    this.destroyFrame()
    this.webContents.destroy()
    this.emit('closed')
    runtime.events.emit('window-closed', windows.size)
  }
}
