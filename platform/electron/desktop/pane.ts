import type { AtomName } from './atoms.ts'
import type { Area, Desktop } from './desktop.ts'
import type { Frame } from './frame.ts'
import { Inside } from './inside.ts'

const white = 0xffffff

/**
 * A part of a window that holds a browser's window of its own. It can change from one window to another; while
 * none has it, it lies out of sight, and its page runs all the same.
 */
export class Pane {
  readonly id: number
  readonly inside: Inside
  readonly #desktop: Desktop
  #frame: Frame | undefined
  #wanted: AtomName | undefined
  #bounds: Area = { x: 0, y: 0, width: 0, height: 0 }

  constructor(desktop: Desktop) {
    const { x, limbo } = desktop
    this.#desktop = desktop
    this.id = x.AllocID()
    x.CreateWindow(this.id, limbo, 0, 0, 1, 1, 0, 0, 0, 0, { backgroundPixel: white })
    x.MapWindow(this.id)
    this.inside = new Inside(desktop, this, white)
    this.inside.followClicks()
  }

  get bounds(): Area {
    return this.#bounds
  }

  get isShown(): boolean {
    return this.#frame?.isShown ?? false
  }

  get frame(): Frame | undefined {
    return this.#frame
  }

  setBounds(bounds: Area): void {
    this.#bounds = bounds
    const { x, y, width, height } = bounds
    this.#desktop.x.MoveResizeWindow(this.id, x, y, Math.max(1, width), Math.max(1, height))
  }

  /** Puts it above everything else in the window, or takes it out of the one that it is in. */
  moveTo(frame: Frame | undefined): void {
    const { x, limbo } = this.#desktop
    if (this.#wanted) this.setStates(false, this.#wanted)
    this.#frame?.takeKeyboardFrom(this.inside)
    this.#frame = frame
    x.ReparentWindow(this.id, frame?.id ?? limbo, this.#bounds.x, this.#bounds.y)
    frame?.inside.followClicks()
  }

  raise(): void {
    this.#desktop.x.RaiseWindow(this.id)
  }

  takesKeyboard(): boolean {
    return this.#frame?.takesKeyboard(this.inside) ?? false
  }

  giveKeyboard(): void {
    this.#frame?.giveKeyboard(this.inside)
  }

  /** A page of the web brings no window to the front. */
  activate(): void {}
  readonly wantsKeyboard = false
  /** The page wants the whole screen, or no longer. */
  setStates(on: boolean, state: AtomName): void {
    this.#wanted = on ? state : undefined
    this.#frame?.setStates(on, state)
  }

  destroy(): void {
    this.moveTo(undefined)
    this.inside.destroy()
    this.#desktop.x.DestroyWindow(this.id)
  }
}
