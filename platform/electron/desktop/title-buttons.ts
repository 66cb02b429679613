import { eventMask, type XEvent } from 'x11'
import type { Desktop } from './desktop.ts'

export interface TitleButtonsOptions {
  readonly colour: number
  readonly symbolColour: number
  readonly height: number
}

export type TitleButton = 'minimize' | 'maximize' | 'close'

const buttonWidth = 46
const symbolSize = 10
const buttons: readonly TitleButton[] = ['minimize', 'maximize', 'close']
const closeRed = 0xc42b1c
const white = 0xffffff

/** The three buttons in the corner of a window that has no title bar of its own, over its page. */
export class TitleButtons {
  readonly #desktop: Desktop
  readonly #id: number
  readonly #context: number
  readonly #unwatch: () => void
  readonly #press: (button: TitleButton) => void
  #options: TitleButtonsOptions
  #pointed: TitleButton | undefined

  constructor(
    desktop: Desktop,
    parent: number,
    options: TitleButtonsOptions,
    press: (button: TitleButton) => void,
  ) {
    this.#desktop = desktop
    this.#options = options
    this.#press = press
    const { x } = desktop
    this.#id = x.AllocID()
    this.#context = x.AllocID()
    this.#unwatch = desktop.watch(this.#id, (event) => this.#handle(event))
    const { Exposure, ButtonPress, ButtonRelease, PointerMotion, LeaveWindow } = eventMask
    x.CreateWindow(this.#id, parent, 0, 0, this.width, options.height, 0, 0, 0, 0, {
      backgroundPixel: options.colour,
      eventMask: Exposure | ButtonPress | ButtonRelease | PointerMotion | LeaveWindow,
    })
    x.CreateGC(this.#context, this.#id, { foreground: options.symbolColour, lineWidth: 1 })
    x.MapWindow(this.#id)
  }

  get width(): number {
    return buttonWidth * buttons.length
  }

  place(windowWidth: number): void {
    const { x } = this.#desktop
    x.MoveResizeWindow(this.#id, windowWidth - this.width, 0, this.width, this.#options.height)
    x.RaiseWindow(this.#id)
  }

  change(options: TitleButtonsOptions): void {
    this.#options = options
    this.#desktop.x.ChangeWindowAttributes(this.#id, { backgroundPixel: options.colour })
    this.#draw()
  }

  setShown(shown: boolean): void {
    if (shown) this.#desktop.x.MapWindow(this.#id)
    else this.#desktop.x.UnmapWindow(this.#id)
  }

  destroy(): void {
    this.#unwatch()
    this.#desktop.x.FreeGC(this.#context)
    this.#desktop.x.DestroyWindow(this.#id)
  }

  #handle(event: XEvent): void {
    const leftButton = 1
    if (event.name === 'Expose' && event.count === 0) this.#draw()
    else if (event.name === 'MotionNotify') this.#point(buttons[Math.floor(event.x / buttonWidth)])
    else if (event.name === 'LeaveNotify') this.#point(undefined)
    else if (event.name === 'ButtonRelease' && event.keycode === leftButton) {
      const released = buttons[Math.floor(event.x / buttonWidth)]
      const isInside = event.y >= 0 && event.y < this.#options.height
      if (released && isInside) this.#press(released)
    }
  }

  #point(button: TitleButton | undefined): void {
    if (button === this.#pointed) return
    this.#pointed = button
    this.#draw()
  }

  #draw(): void {
    const { x } = this.#desktop
    const { height, colour, symbolColour } = this.#options
    const top = Math.round((height - symbolSize) / 2)
    for (const [at, button] of buttons.entries()) {
      const isPointed = button === this.#pointed
      const pointedColour = button === 'close' ? closeRed : blend(colour, symbolColour)
      x.ChangeGC(this.#context, { foreground: isPointed ? pointedColour : colour })
      x.PolyFillRectangle(this.#id, this.#context, [at * buttonWidth, 0, buttonWidth, height])
      x.ChangeGC(this.#context, { foreground: isPointed && button === 'close' ? white : symbolColour })
      const left = at * buttonWidth + (buttonWidth - symbolSize) / 2
      const right = left + symbolSize
      const bottom = top + symbolSize
      if (button === 'minimize') x.PolySegment(this.#id, this.#context, [left, top + 5, right, top + 5])
      else if (button === 'maximize')
        x.PolyRectangle(this.#id, this.#context, [left, top, symbolSize, symbolSize])
      else x.PolySegment(this.#id, this.#context, [left, top, right, bottom, left, bottom, right, top])
    }
  }
}

/** The button's colour with a tenth of the symbol's in it. */
const blend = (colour: number, symbol: number): number =>
  [16, 8, 0].reduce((sum, shift) => {
    const from = (colour >> shift) & 0xff
    const to = (symbol >> shift) & 0xff
    return sum | (Math.round(from + (to - from) * 0.1) << shift)
  }, 0)
