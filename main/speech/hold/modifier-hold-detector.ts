import { type Clock, systemClock } from '#shared/lib'
import type { HoldToDictateSettings, ModifierKey } from '#shared/settings'

/** The codes of the input hook for the left and the right key. */
const modifierOf: Readonly<Record<number, ModifierKey>> = {
  29: 'ctrl',
  3613: 'ctrl',
  56: 'alt',
  3640: 'alt',
  42: 'shift',
  54: 'shift',
  3675: 'meta',
  3676: 'meta',
}

/** A key that is down repeats faster than that. */
const REPEAT_MS = 1500
/** Nobody has told that the key went up: some programs keep that for themselves. */
const STALE_MS = 10_000
const LONGEST_ARMING_MS = 300

type HoldConfig = Pick<HoldToDictateSettings, 'keys' | 'holdMs'>

export interface HoldListener {
  /** The keys are held, and may become a dictation. */
  onArm(): void
  /** They won't. */
  onDisarm(): void
  onActivate(): void
  /** Interrupted, somebody used another key or the mouse meanwhile. */
  onRelease(release: { readonly interrupted: boolean }): void
}

/**
 * Tells when certain keys are held, and nothing else, for long enough to dictate. Any other key, a click or a
 * shortcut makes of it something else, until all keys are up again.
 */
export class ModifierHoldDetector {
  readonly #listener: HoldListener
  readonly #clock: Clock
  #config: HoldConfig
  /** When each key was last said to go down. */
  readonly #down = new Map<number, number>()
  #stopTimers: (() => void) | null = null
  #isSpoiled = false
  #isArmed = false
  #isActive = false
  #isInterrupted = false

  constructor(config: HoldConfig, listener: HoldListener, clock: Clock = systemClock) {
    this.#config = config
    this.#listener = listener
    this.#clock = clock
  }

  /** Whether modifiers are down: what is typed now would become shortcuts. */
  get hasModifiersDown(): boolean {
    const now = this.#clock.now()
    const isDown = ([code, time]: [number, number]) => modifierOf[code] && now - time <= STALE_MS
    return this.#isActive || [...this.#down].some(isDown)
  }

  setConfig(config: HoldConfig): void {
    this.#config = config
    this.#cancelTimers()
    this.forceRelease()
  }

  keyDown(code: number): void {
    const now = this.#clock.now()
    const last = this.#down.get(code)
    if (last !== undefined && now - last <= REPEAT_MS) {
      this.#down.set(code, now)
      return
    }
    this.#down.delete(code)
    if (!this.#isActive) {
      for (const [key, time] of this.#down) if (now - time > STALE_MS) this.#down.delete(key)
      if (this.#down.size === 0) this.#isSpoiled = false
    }
    this.#down.set(code, now)
    if (this.#isTarget(code)) this.#evaluate()
    else this.disturb()
  }

  keyUp(code: number): void {
    this.#down.delete(code)
    if (this.#isActive) {
      if (this.#isTarget(code)) this.forceRelease()
      return
    }
    this.#cancelTimers()
    if (this.#down.size === 0) this.#isSpoiled = false
  }

  mouseDown(): void {
    if (this.#isActive || this.#down.size > 0) this.disturb()
  }

  /**
   * The keys are down for something else, and dictate nothing. A dictation that has begun goes on, but whoever does
   * something else meanwhile may have gone elsewhere.
   */
  disturb(): void {
    if (this.#isActive) {
      this.#isInterrupted = true
      return
    }
    this.#isSpoiled = true
    this.#cancelTimers()
  }

  /** The shortcut may keep for itself that its key goes up. */
  shortcutTriggered(): void {
    for (const code of this.#down.keys()) if (!modifierOf[code]) this.#down.delete(code)
    this.disturb()
  }

  /** Ends a dictation although the keys are still down. */
  forceRelease(): void {
    if (!this.#isActive) return
    this.#isActive = false
    this.#isArmed = false
    // Keys that go up one by one must not begin anew.
    this.#isSpoiled = this.#down.size > 0
    this.#listener.onRelease({ interrupted: this.#isInterrupted })
  }

  /** Forgets every key, and tells no release. */
  reset(): void {
    this.#cancelTimers()
    this.#down.clear()
    this.#isSpoiled = false
    this.#isArmed = false
    this.#isActive = false
    this.#isInterrupted = false
  }

  #isTarget(code: number): boolean {
    const modifier = modifierOf[code]
    return modifier !== undefined && this.#config.keys.includes(modifier)
  }

  #evaluate(): void {
    const { keys } = this.#config
    if (this.#isActive || this.#isSpoiled || this.#stopTimers || keys.length === 0) return
    const codes = [...this.#down.keys()]
    if (!codes.every((code) => this.#isTarget(code))) this.disturb()
    else if (new Set(codes.map((code) => modifierOf[code])).size === new Set(keys).size) this.#startTimers()
  }

  #startTimers(): void {
    const { holdMs } = this.#config
    const stopArming = this.#clock.after(Math.min(LONGEST_ARMING_MS, holdMs / 2), () => {
      this.#isArmed = true
      this.#listener.onArm()
    })
    const stopActivation = this.#clock.after(holdMs, () => {
      this.#stopTimers = null
      this.#isActive = true
      this.#isInterrupted = false
      this.#listener.onActivate()
    })
    this.#stopTimers = () => {
      stopArming()
      stopActivation()
    }
  }

  #cancelTimers(): void {
    this.#stopTimers?.()
    this.#stopTimers = null
    if (!this.#isArmed || this.#isActive) return
    this.#isArmed = false
    this.#listener.onDisarm()
  }
}
