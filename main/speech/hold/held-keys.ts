import type { SystemPreferences } from 'electron'
import type { OutputDeviceService } from '#main/control/output'
import type { GlobalShortcutService, PressWatch } from '#main/control/shortcuts'
import { createLogger } from '#main/node'
import { canonicalKey } from '#shared/devices/key-names'
import { type Clock, systemClock, wait } from '#shared/lib'
import type { HoldToDictateSettings, ModifierKey } from '#shared/settings'
import type { HoldDictationStatus } from '#shared/speech'
import { type HoldListener, ModifierHoldDetector } from './modifier-hold-detector.ts'

const OWNER = 'hold-to-dictate'
/** A key to which nothing listens. */
const MASK_KEY = 'f24'
/** What the input hook calls that key, and one that no keyboard has, such as a character that is typed for somebody. */
const programsKeys: readonly number[] = [107, 0]
/** What the settings call a key that a profile presses. */
const modifierNames: Readonly<Record<string, ModifierKey>> = {
  ...{ ctrl: 'ctrl', leftcontrol: 'ctrl', rightcontrol: 'ctrl' },
  ...{ alt: 'alt', leftalt: 'alt', rightalt: 'alt' },
  ...{ shift: 'shift', leftshift: 'shift', rightshift: 'shift' },
  ...{ cmd: 'meta', leftcmd: 'meta', rightcmd: 'meta' },
}
const PERMISSION_CHECK_MS = 5000
const LOOK_INTERVAL_MS = 50
const logger = createLogger('[HoldToDictate]:')

export interface HeldKeysParts {
  readonly keyWatch: PressWatch
  readonly shortcuts: Pick<GlobalShortcutService, 'onShortcutTriggered'>
  readonly outputs: Pick<OutputDeviceService, 'pressKeysAsync'>
  /** The keys that Norvanta itself has down for the person. */
  readonly ownKeysDown: () => readonly string[]
  readonly platform: NodeJS.Platform
  readonly systemPreferences: Pick<SystemPreferences, 'isTrustedAccessibilityClient'>
  readonly clock?: Clock
}

interface HeldKeysListener extends HoldListener {
  onStatusChange(status: HoldDictationStatus): void
}

/** Follows the keys that dictate, as far as the person wants it and the system lets us hear them. */
export class HeldKeys {
  readonly #parts: HeldKeysParts
  readonly #clock: Clock
  readonly #listener: HeldKeysListener
  readonly #detector: ModifierHoldDetector
  #settings: HoldToDictateSettings
  #status: HoldDictationStatus = { active: false, reason: 'disabled' }
  #isHooked = false
  #stopWaitingForPermission: (() => void) | null = null

  constructor(parts: HeldKeysParts, settings: HoldToDictateSettings, listener: HeldKeysListener) {
    this.#parts = parts
    this.#clock = parts.clock ?? systemClock
    this.#settings = settings
    this.#listener = listener
    this.#detector = new ModifierHoldDetector(settings, listener, this.#clock)
    parts.keyWatch.onInput({
      // Others may have it running.
      keyDown: (code) => {
        if (!this.#isHooked || programsKeys.includes(code)) return
        this.#detector.keyDown(code)
        if (this.#isOwnPress()) this.#detector.disturb()
      },
      keyUp: (code) => {
        if (this.#isHooked && !programsKeys.includes(code)) this.#detector.keyUp(code)
      },
      mouseDown: () => {
        if (this.#isHooked) this.#detector.mouseDown()
      },
    })
    parts.shortcuts.onShortcutTriggered(() => this.#detector.shortcutTriggered())
  }

  get status(): HoldDictationStatus {
    return this.#status
  }

  /** Ends a hold only when it is about other keys, or none, from now on. */
  follow(settings: HoldToDictateSettings): void {
    const { keys, holdMs } = this.#settings
    this.#settings = settings
    const isSame = settings.holdMs === holdMs && settings.keys.join() === keys.join()
    if (!isSame || !settings.enabled) this.#detector.setConfig(settings)
    this.#syncInputHook()
  }

  /** Alt or the Windows key that goes up alone opens a menu; with another key in between it doesn't. */
  keepMenuClosed(): void {
    const { platform, outputs } = this.#parts
    const { keys } = this.#settings
    const opensMenu = !keys.includes('ctrl') && (keys.includes('alt') || keys.includes('meta'))
    if (platform !== 'darwin' && opensMenu) void outputs.pressKeysAsync([MASK_KEY], 0, false)
  }

  /** Ends the dictation although the keys are still held. */
  release(): void {
    this.#detector.forceRelease()
  }

  /** Settles once a text can be typed that is no shortcut: people may be in the middle of their next sentence. */
  async free(): Promise<void> {
    while (this.#detector.hasModifiersDown) await wait(this.#clock, LOOK_INTERVAL_MS)
  }

  /** Whoever has a command hold Alt for them means no dictation, which would take the words that are to let go of it. */
  #isOwnPress(): boolean {
    const { ownKeysDown } = this.#parts
    const modifiers = ownKeysDown().map((key) => modifierNames[canonicalKey(key)])
    return this.#settings.keys.some((key) => modifiers.includes(key))
  }

  #syncInputHook(): void {
    const { keyWatch } = this.#parts
    const { enabled, keys, holdMs } = this.#settings
    if (!enabled) {
      this.#stopWaiting()
      if (this.#isHooked) keyWatch.releaseGlobalInputHook(OWNER)
      this.#isHooked = false
      this.#detector.reset()
      this.#setStatus({ active: false, reason: 'disabled' })
    } else if (this.#isHooked) return
    else if (!this.#isPermitted()) this.#waitForPermission()
    else {
      this.#stopWaiting()
      this.#isHooked = keyWatch.acquireGlobalInputHook(OWNER)
      if (this.#isHooked) logger.info(`active — hold ${keys.join('+')} for ${holdMs}ms`)
      this.#setStatus(this.#isHooked ? { active: true } : { active: false, reason: 'unavailable' })
    }
  }

  #isPermitted(): boolean {
    const { platform, systemPreferences } = this.#parts
    // Without a prompt: the settings say what to do.
    return platform !== 'darwin' || systemPreferences.isTrustedAccessibilityClient(false)
  }

  #waitForPermission(): void {
    if (!this.#stopWaitingForPermission)
      logger.warn('accessibility permission not granted; hold-to-dictate is inactive')
    this.#stopWaiting()
    this.#stopWaitingForPermission = this.#clock.after(PERMISSION_CHECK_MS, () => this.#syncInputHook())
    this.#setStatus({ active: false, reason: 'permission' })
  }

  #stopWaiting(): void {
    this.#stopWaitingForPermission?.()
    this.#stopWaitingForPermission = null
  }

  #setStatus(status: HoldDictationStatus): void {
    if (status.active === this.#status.active && status.reason === this.#status.reason) return
    this.#status = status
    this.#listener.onStatusChange(status)
  }
}
