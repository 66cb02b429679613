import { type KeyPress, keyPressOf } from '../desktop/shortcut-keys.ts'
import { runtime } from '../runtime.ts'

interface Shortcut extends KeyPress {
  readonly callback: () => void
}

const capsLock = 2
const numLock = 16
/** A shortcut works whatever locks are on. */
const locks = [0, capsLock, numLock, capsLock | numLock]
/** Modifiers that count: shift, control, alt, super and AltGr. */
const counted = 1 | 4 | 8 | 64 | 128
const grabKey = 33

/** Keys that reach the application whatever program is in front. */
export class GlobalShortcut {
  readonly #shortcuts = new Map<string, Shortcut>()
  #isSuspended = false
  #isListening = false
  #lastAsked = ''

  register(accelerator: string, callback: () => void): boolean {
    const press = keyPressOf(accelerator, runtime.desktop.keys)
    if (!press || this.#isSuspended || this.#find(press)) return false
    this.#listen()
    this.#shortcuts.set(accelerator, { ...press, callback })
    this.#lastAsked = accelerator
    this.#grab(press)
    return true
  }

  registerAll(accelerators: readonly string[], callback: () => void): void {
    for (const accelerator of accelerators) this.register(accelerator, callback)
  }

  isRegistered(accelerator: string): boolean {
    const press = keyPressOf(accelerator, runtime.desktop.keys)
    return press !== undefined && this.#find(press) !== undefined
  }

  unregister(accelerator: string): void {
    const press = keyPressOf(accelerator, runtime.desktop.keys)
    const name = press && this.#find(press)
    if (!press || name === undefined) return
    this.#shortcuts.delete(name)
    this.#release(press)
  }

  unregisterAll(): void {
    for (const accelerator of [...this.#shortcuts.keys()]) this.unregister(accelerator)
  }

  setSuspended(suspended: boolean): void {
    if (suspended === this.#isSuspended) return
    this.#isSuspended = suspended
    for (const press of this.#shortcuts.values()) {
      if (suspended) this.#release(press)
      else this.#grab(press)
    }
  }

  isSuspended(): boolean {
    return this.#isSuspended
  }

  #find({ keycode, modifiers }: KeyPress): string | undefined {
    for (const [name, known] of this.#shortcuts)
      if (known.keycode === keycode && known.modifiers === modifiers) return name
    return undefined
  }

  #grab({ keycode, modifiers }: KeyPress): void {
    const { x, root } = runtime.desktop
    for (const lock of locks) x.GrabKey(root, 0, modifiers | lock, keycode, 1, 1)
  }

  #release({ keycode, modifiers }: KeyPress): void {
    const { x, root } = runtime.desktop
    for (const lock of locks) x.UngrabKey(root, keycode, modifiers | lock)
  }

  #listen(): void {
    if (this.#isListening) return
    this.#isListening = true
    runtime.desktop.on('key', (keycode, modifiers) => {
      const name = this.#find({ keycode, modifiers: modifiers & counted })
      if (name !== undefined) this.#shortcuts.get(name)?.callback()
    })
    runtime.desktop.on('refused', (opcode) => {
      if (opcode !== grabKey || !this.#shortcuts.delete(this.#lastAsked)) return
      console.log(`[globalShortcut] Another program has ${this.#lastAsked} already`)
    })
  }
}

export const globalShortcut = new GlobalShortcut()
