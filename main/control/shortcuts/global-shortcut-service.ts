import type { BrowserWindow, GlobalShortcut } from 'electron'
import { createLogger } from '#main/node'
import { sendToRenderer } from '#main/shell/ipc'
import type { PanelToggle, ShortcutCheck, ShortcutFailure } from '#shared/ipc'
import { defaultLocalAppSettings, type GlobalShortcuts } from '#shared/settings'
import { frameworkAccelerator } from './accelerator.ts'

const logger = createLogger('[GlobalShortcutService]:')

interface Shortcut {
  readonly id: keyof GlobalShortcuts
  readonly accelerator: string
  readonly callback: () => void
  readonly description: string
}

interface ShortcutServices {
  readonly windows: { readonly panelWindow: BrowserWindow | null }
  readonly globalShortcut: Pick<GlobalShortcut, 'register' | 'unregister' | 'unregisterAll'>
  readonly platform: NodeJS.Platform
}

/** Key combinations that switch the panel's voice while another program has the keyboard. */
export class GlobalShortcutService {
  readonly #services: ShortcutServices
  #shortcuts: Shortcut[] = []
  readonly #registeredShortcuts = new Set<string>()
  readonly #triggerListeners = new Set<() => void>()

  constructor(services: ShortcutServices) {
    this.#services = services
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

  #translate(accelerator: string): string {
    return frameworkAccelerator(accelerator, this.#services.platform)
  }

  #defaults(): Shortcut[] {
    const { globalShortcuts } = defaultLocalAppSettings
    const toggle = (what: PanelToggle) => () =>
      sendToRenderer(this.#services.windows.panelWindow, 'panel-toggle', what)
    const of = (id: keyof GlobalShortcuts, callback: () => void, description: string): Shortcut => ({
      id,
      accelerator: globalShortcuts[id],
      callback,
      description,
    })
    return [
      of('toggleMicrophone', toggle('microphone'), 'Toggle microphone in either controls or dictation'),
      of('toggleDictation', toggle('dictation'), 'Toggle microphone in dictation mode'),
      of('toggleVoiceControl', toggle('voice-control'), 'Toggle microphone in voice control mode'),
      of(
        'togglePanel',
        () => sendToRenderer(this.#services.windows.panelWindow, 'shell-toggle-panel'),
        'Toggle panel collapsed or expanded',
      ),
    ]
  }
}

const taken = (accelerator: string): string =>
  `Accelerator ${accelerator} is already in use by another application`
