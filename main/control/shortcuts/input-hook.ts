import { createLogger } from '#main/node'

const logger = createLogger('[GlobalInputHook]:')

/** The modifiers that are down. */
export interface HeldModifiers {
  readonly metaKey: boolean
  readonly ctrlKey: boolean
  readonly altKey: boolean
  readonly shiftKey: boolean
}

export interface MousePress {
  readonly x: number
  readonly y: number
  /** 1 is the left one, 2 the right one, 3 the middle one. */
  readonly button: unknown
}

export interface WheelTurn {
  /** 4 is sideways. */
  readonly direction: number
  /** Above 0 it is down or to the right. */
  readonly rotation: number
}

/** The part of the library that is used. It names each key by the same number on every system. */
interface Hook {
  start(): void
  stop(): void
  on(
    event: 'keydown' | 'keyup',
    listener: (event: HeldModifiers & { readonly keycode: number }) => void,
  ): unknown
  on(event: 'mousedown', listener: (event: MousePress) => void): unknown
  on(event: 'wheel', listener: (event: WheelTurn) => void): unknown
}

/** Whoever follows what the person does with keyboard and mouse. */
export interface InputListener {
  keyDown(code: number, modifiers: HeldModifiers): void
  keyUp(code: number): void
  mouseDown(press: MousePress): void
  wheel?(turn: WheelTurn): void
}

/** Whoever only has to know that keys are held, and that something else was pressed. */
export interface PressListener {
  keyDown(code: number): void
  keyUp(code: number): void
  mouseDown(): void
}

/** Tells that, by whatever costs least on this system. */
export interface PressWatch {
  acquireGlobalInputHook(owner: string): boolean
  releaseGlobalInputHook(owner: string): void
  onInput(listener: PressListener): () => void
}

/**
 * The one hook that hears every key and click of the computer. It runs while somebody needs it, since the
 * system has to wait for it with each of them.
 */
export class GlobalInputHook {
  readonly #loadHook: () => Hook
  readonly #owners = new Set<string>()
  readonly #listeners = new Set<InputListener>()
  #hook: Hook | null = null
  #isRunning = false

  /** The hook is loaded when it is needed first. */
  constructor(loadHook: () => Hook) {
    this.#loadHook = loadHook
  }

  /** False when it can't run; its owner then has to do without. */
  acquireGlobalInputHook(owner: string): boolean {
    this.#owners.add(owner)
    if (this.#isRunning) return true
    try {
      this.#hook ??= this.#load()
      this.#hook.start()
      this.#isRunning = true
    } catch (error) {
      this.#owners.delete(owner)
      logger.error(`failed to start for ${owner}`, error)
    }
    return this.#isRunning
  }

  releaseGlobalInputHook(owner: string): void {
    if (!this.#owners.delete(owner) || this.#owners.size > 0 || !this.#isRunning) return
    this.#isRunning = false
    try {
      this.#hook?.stop()
    } catch (error) {
      logger.warn('error stopping', error)
    }
  }

  /** Tells of keys and clicks while the hook runs; returns the function that ends it. */
  onInput(listener: InputListener): () => void {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  #load(): Hook {
    const hook = this.#loadHook()
    hook.on('keydown', (event) => this.#tell((listener) => listener.keyDown(event.keycode, event)))
    hook.on('keyup', ({ keycode }) => this.#tell((listener) => listener.keyUp(keycode)))
    hook.on('mousedown', (event) => this.#tell((listener) => listener.mouseDown(event)))
    hook.on('wheel', (event) => this.#tell((listener) => listener.wheel?.(event)))
    return hook
  }

  #tell(tell: (listener: InputListener) => void): void {
    for (const listener of this.#listeners) tell(listener)
  }
}
