import { createLogger } from '#main/node'
import { type Clock, systemClock } from '#shared/lib'

const logger = createLogger('[SlotContext]')

/** Nobody waits longer for a text because it isn't known whether workflows will follow. */
const AI_WORKFLOWS_SIGNAL_WAIT_MS = 3000

/** Whether the person uses workflows, which need a larger window than texts. Unknown until somebody tells. */
export class AiWorkflowsSignal {
  readonly #clock: Clock
  #isEnabled: boolean | null = null
  #waiters: (() => void)[] = []

  constructor(clock = systemClock) {
    this.#clock = clock
  }

  reportAiWorkflowsEnabled(isEnabled: boolean, reporter: string): void {
    if (this.#isEnabled !== isEnabled) {
      this.#isEnabled = isEnabled
      logger.info(`AI Workflows ${isEnabled ? 'enabled' : 'disabled'} (reported by ${reporter})`)
    }
    this.#wakeAll()
  }

  areAiWorkflowsEnabled(): boolean {
    return this.#isEnabled === true
  }

  /** Null when nobody has told in time. */
  async awaitAiWorkflowsSignal(waitMs = AI_WORKFLOWS_SIGNAL_WAIT_MS): Promise<boolean | null> {
    if (this.#isEnabled !== null) return this.#isEnabled
    await new Promise<void>((resolve) => {
      const giveUp = () => {
        this.#waiters = this.#waiters.filter((waiter) => waiter !== wake)
        logger.info(`No AI Workflows answer after ${waitMs}ms — sizing without one.`)
        resolve()
      }
      const cancel = this.#clock.after(waitMs, giveUp)
      const wake = () => {
        cancel()
        resolve()
      }
      this.#waiters.push(wake)
    })
    return this.#isEnabled
  }

  /** Another person may use this computer. */
  resetAiWorkflowsEnabled(): void {
    this.#isEnabled = null
    this.#wakeAll()
  }

  #wakeAll(): void {
    for (const wake of this.#waiters.splice(0)) wake()
  }
}
