import type { KeyboardOperation, KeyboardResult } from '#main/keyboardWorker'

/** Returns the keys that may be down while the worker carries out this operation. */
const keysOf = (operation: KeyboardOperation): readonly string[] => {
  if (operation.type === 'press-keys' || operation.type === 'toggle-keys') return operation.keys
  if (operation.type === 'click-mouse') return [`mouse_${operation.button}`]
  // Text has no key of its own that could stay down, but the ends of its lines do.
  return operation.type === 'type-text' && operation.text.includes('\n') ? ['enter'] : []
}

/** Taps and texts let go of their keys again within milliseconds. */
const staysDown = (operation: KeyboardOperation): boolean =>
  operation.type === 'toggle-keys' ||
  (operation.type === 'press-keys' && (operation.isLatch || operation.holdTimeMs > 0))

interface Unanswered {
  readonly keys: readonly string[]
  readonly staysDown: boolean
}

/**
 * Remembers which keys the worker may have down: those that it reported as held, and those of every request that
 * it hasn't answered yet. When it dies, they stay down until somebody releases them.
 */
export class KeysDown {
  #held: readonly string[] = []
  readonly #unanswered = new Map<string, Unanswered>()

  get all(): string[] {
    return this.#with([...this.#unanswered.values()])
  }

  /** Those among them that are meant to be held for some time. */
  get staying(): string[] {
    return this.#with([...this.#unanswered.values()].filter((request) => request.staysDown))
  }

  /** Ids of requests that nobody will answer any more. */
  get unanswered(): string[] {
    return [...this.#unanswered.keys()]
  }

  asked(operation: KeyboardOperation): void {
    const { operationId } = operation
    if (operationId === undefined) return
    this.#unanswered.set(operationId, { keys: keysOf(operation), staysDown: staysDown(operation) })
  }

  answered({ operationId, heldKeys }: KeyboardResult): void {
    if (operationId !== undefined) this.#unanswered.delete(operationId)
    if (heldKeys) this.#held = heldKeys
  }

  /** Adds keys that an earlier run of the application left down. */
  recall(keys: readonly string[]): void {
    this.#held = [...new Set([...this.#held, ...keys])]
  }

  /** Counts the keys of all requests that a dead worker leaves behind as held. */
  closeRequests(): void {
    this.#held = this.all
    this.#unanswered.clear()
  }

  forget(): void {
    this.#held = []
    this.#unanswered.clear()
  }

  #with(requests: readonly Unanswered[]): string[] {
    return [...new Set([...this.#held, ...requests.flatMap(({ keys }) => keys)])]
  }
}
