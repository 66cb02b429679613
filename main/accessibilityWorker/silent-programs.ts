import { Refusal, ResultType } from '#shared/accessibility'

/** Some questions are refused at once. */
const LONG_WAIT_MS = 100
const SILENT_MS = 2000

interface Program {
  readonly processId: number
}

/** A program that hangs, or one that knows nothing of all this. */
export const noAnswer = () => new Refusal(ResultType.NoResponse, 'The program does not answer')

/**
 * Programs that have just let us wait for nothing. Each further question would take as long, so they are left alone
 * for a while.
 */
export class SilentPrograms {
  /** Until when, by their processes. */
  readonly #ends = new Map<number, number>()

  has({ processId }: Program): boolean {
    const end = this.#ends.get(processId)
    if (end !== undefined && end < performance.now()) this.#ends.delete(processId)
    return this.#ends.has(processId)
  }

  add({ processId }: Program): void {
    this.#ends.set(processId, performance.now() + SILENT_MS)
  }

  /** Asks the program something, unless it is one of them. It becomes one when it doesn't answer. */
  ask<Answer>(program: Program, question: () => Answer): Answer {
    if (this.#ends.size > 0 && this.has(program)) throw noAnswer()
    const began = performance.now()
    try {
      return question()
    } catch (error) {
      if (performance.now() - began > LONG_WAIT_MS) this.add(program)
      throw error
    }
  }
}
