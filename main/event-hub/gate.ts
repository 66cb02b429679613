import { reportProblem } from '#main/node'

/** Lets tasks pass in their order. While it is closed they wait. */
export class Gate {
  isClosed = false
  readonly #waiting: (() => void)[] = []

  get isAnybodyWaiting(): boolean {
    return this.#waiting.length > 0
  }

  close(): void {
    this.isClosed = true
  }

  /** A task that closes the gate again keeps those behind it waiting. */
  open(): void {
    this.isClosed = false
    while (!this.isClosed) {
      const next = this.#waiting.shift()
      if (!next) return
      try {
        next()
      } catch (error) {
        reportProblem({ message: 'What had to wait for the end of a session failed', error })
      }
    }
  }

  pass(task: () => void): void {
    if (this.isClosed || this.isAnybodyWaiting) this.#waiting.push(task)
    else task()
  }

  /** Resolves when everything that came before has passed. */
  passed(): Promise<void> {
    return new Promise((resolve) => this.pass(resolve))
  }
}
