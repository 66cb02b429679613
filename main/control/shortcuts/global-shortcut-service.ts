import type { GlobalShortcut } from 'electron'
import { createLogger } from '#main/node'
import type { ShortcutCheck, ShortcutFailure } from '#shared/ipc'
import { type Clock, systemClock } from '#shared/lib'
import { defaultLocalAppSettings, type GlobalShortcuts } from '#shared/settings'
import { frameworkAccelerator } from './accelerator.ts'
import type { PressWatch } from './input-hook.ts'
import type { ShortcutAction, ShortcutWindows } from './shortcut-actions.ts'

const logger = createLogger('[GlobalShortcutService]:')
/** Whoever pressed keys longer ago has gone on to something else. */
const MAX_WAIT_MS = 15_000
/** A held key repeats itself after a second at the latest. */
const REPEAT_DELAY_MS = 1100

interface Shortcut {
  readonly id: keyof GlobalShortcuts
  readonly accelerator: string
  readonly callback: () => void
  readonly description: string
}

interface ShortcutServices {
  readonly windows: ShortcutWindows & { whenPanelListens(act: () => void): void }
  readonly globalShortcut: Pick<GlobalShortcut, 'register' | 'unregister' | 'unregisterAll'>
  readonly platform: NodeJS.Platform
  readonly actions: readonly ShortcutAction[]
  /** Tells when keys are let go, while it runs for somebody. */
  readonly keyWatch: Pick<PressWatch, 'onInput'>
  readonly clock?: Clock
}

/** Key combinations that work while another program has the keyboard. */
export class GlobalShortcutService {
  readonly #services: ShortcutServices
  #shortcuts: Shortcut[] = []
  readonly #registeredShortcuts = new Set<string>()
  readonly #triggerListeners = new Set<() => void>()
  #isKeyDown = false
  /** What has acted since a key was last let go. */
  #actedFor: string | null = null
  #heardAt = 0

  constructor(services: ShortcutServices) {
    this.#services = services
    services.keyWatch.onInput({
      keyDown: () => {
        this.#isKeyDown = true
      },
      keyUp: () => {
        this.#isKeyDown = false
        this.#actedFor = null
      },
      mouseDown: () => undefined,
    })
  }

  /** The person's own choices, or ours where there is none. One that fails doesn't keep the others back. */
  registerDefaultShortcuts(chosen: unknown): ShortcutFailure[] {
    const choices = typeof chosen === 'object' && chosen !== null ? (chosen as Record<string, unknown>) : {}
    return this.#defaults().flatMap((shortcut) => {
      const { id } = shortcut
      const choice = choices[id]
      const accelerator = typeof choice === 'string' ? choice : shortcut.accelerator
      const { valid, error } = this.isShortcutAvailable(accelerator)
      if (!valid) return [{ id, accelerator, error: error ?? taken(accelerator) }]
      return this.registerShortcut({ ...shortcut, accelerator })
        ? []
        : [{ id, accelerator, error: `Failed to register ${accelerator}` }]
    })
  }

  registerShortcut(shortcut: Shortcut): boolean {
    const { accelerator, callback } = shortcut
    try {
      const isRegistered = this.#services.globalShortcut.register(this.#translate(accelerator), () => {
        if (this.#isRepeated(accelerator)) return
        for (const listener of this.#triggerListeners) listener()
        callback()
      })
      if (!isRegistered) return false
      this.#shortcuts.push(shortcut)
      this.#registeredShortcuts.add(accelerator)
      return true
    } catch (error) {
      logger.error(`Failed to register shortcut ${accelerator}`, error)
      return false
    }
  }

  unregisterShortcut({ id, accelerator }: Pick<Shortcut, 'id' | 'accelerator'>): void {
    try {
      this.#services.globalShortcut.unregister(this.#translate(accelerator))
      this.#shortcuts = this.#shortcuts.filter((shortcut) => shortcut.id !== id)
      this.#registeredShortcuts.delete(accelerator)
    } catch (error) {
      logger.error(`Failed to unregister shortcut ${accelerator}`, error)
    }
  }

  unregisterAllShortcuts(): void {
    try {
      this.#services.globalShortcut.unregisterAll()
      this.#shortcuts = []
      this.#registeredShortcuts.clear()
    } catch (error) {
      logger.error('Failed to unregister all shortcuts:', error)
    }
  }

  /** Takes it for a moment to see whether it is free. */
  isShortcutAvailable(accelerator: string): ShortcutCheck {
    if (this.#registeredShortcuts.has(accelerator)) return { valid: true }
    if (!accelerator.trim()) return { valid: false, error: 'Empty accelerator' }
    const { globalShortcut } = this.#services
    try {
      const name = this.#translate(accelerator)
      if (!globalShortcut.register(name, () => undefined)) return { valid: false, error: taken(accelerator) }
      globalShortcut.unregister(name)
      return { valid: true }
    } catch (error) {
      logger.error(`Error validating shortcut '${accelerator}':`, error)
      return {
        valid: false,
        error: `Invalid accelerator format: ${accelerator}. Please try another combination.`,
      }
    }
  }

  getRegisteredShortcuts(): Shortcut[] {
    return [...this.#shortcuts]
  }

  /** Called before what the shortcut does; returns the function that ends it. */
  onShortcutTriggered(listener: () => void): () => void {
    this.#triggerListeners.add(listener)
    return () => this.#triggerListeners.delete(listener)
  }

  /** Held keys would switch on and off what they are for. */
  #isRepeated(accelerator: string): boolean {
    const now = (this.#services.clock ?? systemClock).now()
    // Nobody tells that a key was let go when the hook ends before.
    const isHeld = this.#isKeyDown && now - this.#heardAt < REPEAT_DELAY_MS
    const isRepeated = isHeld && this.#actedFor === accelerator
    this.#actedFor = accelerator
    this.#heardAt = now
    return isRepeated
  }

  #translate(accelerator: string): string {
    return frameworkAccelerator(accelerator, this.#services.platform)
  }

  #defaults(): Shortcut[] {
    const { actions, windows, clock = systemClock } = this.#services
    return actions.map(({ id, prepare, act, description }) => ({
      id,
      accelerator: defaultLocalAppSettings.globalShortcuts[id],
      callback: () => {
        // The keys work before the panel does, and the panel comes as soon as it can.
        const pressedAt = clock.now()
        prepare?.(windows)
        windows.whenPanelListens(() => {
          if (clock.now() - pressedAt < MAX_WAIT_MS) act(windows)
        })
      },
      description,
    }))
  }
}

const taken = (accelerator: string): string =>
  `Accelerator ${accelerator} is already in use by another application`
