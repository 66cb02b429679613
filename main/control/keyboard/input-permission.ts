import type { SystemPreferences } from 'electron'
import { createLogger } from '#main/node'
import type { Clock } from '#shared/lib'

const CHECK_INTERVAL_MS = 5000
const logger = createLogger('[KeyboardWorkerChannel]:')

export interface InputSystem {
  readonly platform: NodeJS.Platform
  readonly systemPreferences: Pick<SystemPreferences, 'isTrustedAccessibilityClient'>
}

/** Whether the system lets us use keys and mouse; only macOS can refuse it. */
export class InputPermission {
  readonly #system: InputSystem
  readonly #clock: Clock
  #hasInputPermission = true
  #lastPermissionCheckAt = 0

  constructor(system: InputSystem, clock: Clock) {
    this.#system = system
    this.#clock = clock
  }

  hasInputPermissionNow(): boolean {
    if (this.#system.platform !== 'darwin') return true
    // Whoever has just granted it goes on at once.
    const isFresh = this.#clock.now() - this.#lastPermissionCheckAt < CHECK_INTERVAL_MS
    if (this.#hasInputPermission && isFresh) return true
    this.#lastPermissionCheckAt = this.#clock.now()
    try {
      // Without a prompt: the person is told in our own windows.
      this.#hasInputPermission = this.#system.systemPreferences.isTrustedAccessibilityClient(false)
    } catch (error) {
      logger.error('Accessibility trust check failed:', error)
      this.#hasInputPermission = true
    }
    return this.#hasInputPermission
  }
}
