import type { KeyboardOperation, KeyboardResult } from '#main/keyboardWorker'

/** What may go down while the worker does this. */
const keysOf = (operation: KeyboardOperation): readonly string[] => {
  if (operation.type === 'press-keys' || operation.type === 'toggle-keys') return operation.keys
  // Text has no key of its own that could stay down, but the ends of its lines do.
  return operation.type === 'type-text' && operation.text.includes('\n') ? ['enter'] : []
}

/**
 * Remembers which keys the worker may have down: those that it told of, and those of every request that it
 * hasn't answered yet. When it dies, they stay down until somebody releases them.
 */
export class KeysDown {
  #held: readonly string[] = []
  readonly #unanswered = new Map<string, readonly string[]>()

  get all(): string[] {
    return [...new Set([...this.#held, ...[...this.#unanswered.values()].flat()])]
  }

  /** Ids of requests that nobody will answer any more. */
  get unanswered(): string[] {
    return [...this.#unanswered.keys()]
  }

  asked(operation: KeyboardOperation): void {
    if (operation.operationId !== undefined) this.#unanswered.set(operation.operationId, keysOf(operation))
  }

  answered({ operationId, heldKeys }: KeyboardResult): void {
    if (operationId !== undefined) this.#unanswered.delete(operationId)
    if (heldKeys) this.#held = heldKeys
  }

  /** What the dead worker had under way can only have left its keys down. */
  closeRequests(): void {
    this.#held = this.all
    this.#unanswered.clear()
  }

  forget(): void {
    this.#held = []
    this.#unanswered.clear()
  }
}
