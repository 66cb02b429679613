import { type Clock, systemClock } from './clock.ts'

export interface WaitLimits<Answer> {
  readonly timeoutMs?: number
  readonly signal?: AbortSignal
  /**
   * Called when the time is over or the signal aborts. What it gives is the answer then; with `undefined`
   * the waiter goes on waiting.
   */
  readonly giveUp: (reason: 'timeout' | 'abort') => Answer | undefined
}

/**
 * Brings answers that come as messages back to those who asked, by the id of the request. A waiter always
 * gets an answer and never a failure: end them all with `settleAll` when nobody is left to answer.
 */
export class PendingRequests<Answer> {
  readonly #clock: Clock
  readonly #waiters = new Map<string, (answer: Answer) => void>()

  constructor(clock: Clock = systemClock) {
    this.#clock = clock
  }

  get size(): number {
    return this.#waiters.size
  }

  wait(id: string, limits?: WaitLimits<Answer>): Promise<Answer> {
    if (this.#waiters.has(id)) throw new Error(`The request "${id}" is under way already`)
    return new Promise((resolve) => {
      const giveUp = (reason: 'timeout' | 'abort') => {
        const answer = limits?.giveUp(reason)
        if (answer !== undefined) this.settle(id, answer)
      }
      const abort = () => giveUp('abort')
      const { timeoutMs, signal } = limits ?? {}
      const stopTimer = timeoutMs === undefined ? null : this.#clock.after(timeoutMs, () => giveUp('timeout'))
      this.#waiters.set(id, (answer) => {
        stopTimer?.()
        signal?.removeEventListener('abort', abort)
        resolve(answer)
      })
      if (signal?.aborted) abort()
      else signal?.addEventListener('abort', abort, { once: true })
    })
  }

  /** False when nobody waits for it (any more). */
  settle(id: string, answer: Answer): boolean {
    const waiter = this.#waiters.get(id)
    this.#waiters.delete(id)
    waiter?.(answer)
    return waiter !== undefined
  }

  settleAll(answer: Answer): void {
    for (const id of [...this.#waiters.keys()]) this.settle(id, answer)
  }
}
