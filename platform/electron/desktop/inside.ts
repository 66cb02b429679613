import { eventMask, type XEvent } from 'x11'
import { type AtomName, standardAtoms, stateAction } from './atoms.ts'
import type { Area, Desktop } from './desktop.ts'

/** The window of ours around what is inside. */
interface Outside {
  readonly id: number
  readonly wantsKeyboard: boolean
  /** Whether what people type now is for this one of the windows inside. */
  takesKeyboard(inside: Inside): boolean
  /** From now on it is. */
  giveKeyboard(inside: Inside): void
  activate(): void
  setStates(on: boolean, state: AtomName): void
}

const everything = 0x7fff
const toParent = 2
const below = 1
const anyButton = 0
const anyModifier = 0x8000
/** Keys that are pressed behind a click wait with it, so that they come to the page that was clicked on. */
const held = 0
const replayPointer = 2

/** The browser's window inside one of ours, which for the browser stands in the place of the screen. */
export class Inside {
  readonly #desktop: Desktop
  readonly #outside: Outside
  #background: number
  #window: number | undefined
  #unwatch: () => void = () => undefined
  #curtain: number | undefined
  #followsClicks = false
  /** Told when the page wants the whole screen, and when no longer. */
  onFullScreen: (on: boolean) => void = () => undefined

  constructor(desktop: Desktop, outside: Outside, background: number) {
    this.#desktop = desktop
    this.#outside = outside
    this.#background = background
  }

  /** Whether the browser's window is here and can be seen. */
  get isOpen(): boolean {
    return this.#window !== undefined && this.#curtain === undefined
  }

  /** Takes in the browser's window. */
  take(window: number, area: Area): void {
    const { x } = this.#desktop
    this.#window = window
    this.#unwatch = this.#desktop.watch(window, (event) => this.#handle(event))
    x.ChangeWindowAttributes(window, { eventMask: eventMask.StructureNotify })
    x.ReparentWindow(window, this.#outside.id, area.x, area.y)
    this.place(area)
    if (this.#followsClicks) this.#grabClicks()
    if (this.#outside.takesKeyboard(this)) this.takeKeyboard()
  }

  /**
   * Several pages in one window share its keyboard, and each of them believes that it has it: from now on a
   * click decides. Every click waits for us then, which one page alone needn't.
   */
  followClicks(): void {
    if (this.#followsClicks) return
    this.#followsClicks = true
    if (this.#window !== undefined) this.#grabClicks()
  }

  place({ x, y, width, height }: Area): void {
    if (this.#window === undefined) return
    this.#desktop.x.MoveResizeWindow(this.#window, x, y, Math.max(1, width), Math.max(1, height))
  }

  /** Tells the browser whether anybody can see its window. */
  setSeen(seen: boolean): void {
    this.#setStates(seen ? [] : ['_NET_WM_STATE_HIDDEN'])
  }

  takeKeyboard(): void {
    if (this.#window !== undefined) this.#desktop.x.SetInputFocus(this.#window, toParent)
  }

  setBackground(colour: number): void {
    this.#background = colour
  }

  /**
   * Covers everything with our own background. A page that has yet to paint would be seen in the browser's
   * colour.
   */
  drawCurtain(): void {
    if (this.#curtain !== undefined) return
    const { x } = this.#desktop
    this.#curtain = x.AllocID()
    x.CreateWindow(this.#curtain, this.#outside.id, 0, 0, everything, everything, 0, 0, 0, 0, {
      backgroundPixel: this.#background,
    })
    // A person who is faster than the page still clicks on it.
    this.#desktop.setTakesPointer(this.#curtain, false)
    x.MapWindow(this.#curtain)
  }

  openCurtain(): void {
    // A window that the window manager had for a moment may have come without being shown.
    if (this.#window !== undefined) this.#desktop.x.MapWindow(this.#window)
    if (this.#curtain !== undefined) this.#desktop.x.DestroyWindow(this.#curtain)
    this.#curtain = undefined
  }

  destroy(): void {
    this.#unwatch()
  }

  #grabClicks(): void {
    const { x } = this.#desktop
    if (this.#window !== undefined)
      x.GrabButton(this.#window, 0, eventMask.ButtonPress, held, held, 0, 0, anyButton, anyModifier)
  }

  #setStates(states: readonly AtomName[]): void {
    if (this.#window === undefined) return
    const { atoms } = this.#desktop
    const numbers = states.map((state) => atoms[state])
    this.#desktop.setNumbers(this.#window, atoms._NET_WM_STATE, standardAtoms.ATOM, numbers)
  }

  #handle(event: XEvent): void {
    if (event.name === 'ClientMessage') this.#obey(event)
    if (event.name === 'ButtonPress') {
      this.#outside.giveKeyboard(this)
      this.#desktop.x.AllowEvents(replayPointer, 0)
    }
    // Only a window that is there can take the keyboard.
    if (event.name === 'MapNotify' && this.#outside.takesKeyboard(this)) this.takeKeyboard()
    // A window manager that had the window already hides it, or gives it back to the screen, when it lets go.
    const isGivenBack = event.name === 'ReparentNotify' && event.parent !== this.#outside.id
    if (isGivenBack) {
      this.#desktop.x.ReparentWindow(event.wid, this.#outside.id, 0, 0)
      this.#desktop.x.ConfigureWindow(event.wid, { stackMode: below })
    }
    const isHidden = event.name === 'UnmapNotify' && this.#curtain !== undefined
    if (isGivenBack || isHidden) this.#desktop.x.MapWindow(event.wid)
    // It also gave the keyboard to the next window, though it was meant for ours.
    const isFound = event.name === 'MapNotify' && this.#curtain === undefined
    if ((isGivenBack || isHidden || isFound) && this.#outside.wantsKeyboard) this.#outside.activate()
  }

  /** What the browser asks of the window manager, which has never heard of its window. */
  #obey({ message_type, data }: XEvent): void {
    const { atoms } = this.#desktop
    if (message_type === atoms._NET_ACTIVE_WINDOW) this.#outside.activate()
    if (message_type !== atoms._NET_WM_STATE || !data.includes(atoms._NET_WM_STATE_FULLSCREEN)) return
    const on = data[0] === stateAction.add
    this.#outside.setStates(on, '_NET_WM_STATE_FULLSCREEN')
    this.#setStates(on ? ['_NET_WM_STATE_FULLSCREEN'] : [])
    this.onFullScreen(on)
  }
}
