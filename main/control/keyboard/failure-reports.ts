import type { KeyboardResult } from '#main/keyboardWorker'
import { createLogger, reportProblem } from '#main/node'
import type { Clock } from '#shared/lib'

const SAME_FAILURE_MS = 60_000
const DROP_LOG_MS = 10_000
const logger = createLogger('[KeyboardWorkerChannel]:')

/** Tells of what went wrong, but not of the same thing over and over. */
export class FailureReports {
  readonly #clock: Clock
  #lastReportedFailure = ''
  #lastFailureReportAt = 0
  #droppedSinceLastLog = 0
  #lastDropLogAt = 0

  constructor(clock: Clock) {
    this.#clock = clock
  }

  report(result: KeyboardResult): void {
    const { success, error, stack, messageType = 'unknown', operationId = null, heldKeys = [] } = result
    if (success || !error) return
    const failure = `${messageType}:${error}`
    const now = this.#clock.now()
    const isRepeated = failure === this.#lastReportedFailure
    if (isRepeated && now - this.#lastFailureReportAt < SAME_FAILURE_MS) return
    this.#lastReportedFailure = failure
    this.#lastFailureReportAt = now
    const problem = new Error(error)
    problem.name = 'KeyboardWorkerOperationError'
    if (stack) problem.stack = stack
    reportProblem({
      message: `[KeyboardWorkerChannel]: Operation '${messageType}' failed: ${error}`,
      error: problem,
      extra: {
        service: 'keyboard-worker',
        operation: messageType,
        operationId,
        heldKeys: heldKeys.join(' '),
      },
    })
  }

  /** A request came while no worker was ready. */
  noteDrop(type: string): void {
    const now = this.#clock.now()
    if (now - this.#lastDropLogAt < DROP_LOG_MS) {
      this.#droppedSinceLastLog++
      return
    }
    const count = this.#droppedSinceLastLog
    const more = count > 0 ? ` (and ${count} more since the last warning)` : ''
    logger.warn(`Worker not ready, dropping message: ${type}${more}`)
    this.#droppedSinceLastLog = 0
    this.#lastDropLogAt = now
  }
}
