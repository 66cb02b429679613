import type { AccessibilityElement, NativeAccessibility } from '#shared/accessibility'
import { messageOf } from '#shared/lib'
import { dataOf, errorsOf } from './native-results.ts'

/** The elements that are marked with numbers, so that the person can pick one. */
export class Highlights {
  readonly #native: NativeAccessibility
  readonly #reportError: (message: string) => void
  #elements: readonly AccessibilityElement[] = []

  constructor(native: NativeAccessibility, reportError: (message: string) => void) {
    this.#native = native
    this.#reportError = reportError
  }

  /** In the order of their numbers. */
  get elements(): readonly AccessibilityElement[] {
    return this.#elements
  }

  /** Gives what went wrong, or null. */
  async setHighlightedElements(elements: readonly AccessibilityElement[]): Promise<string | null> {
    const answer = await this.#native.highlightElements?.(elements, true)
    if (dataOf(answer) !== true) return errorsOf(answer)
    this.#elements = elements
    return null
  }

  async clearHighlightedElements(): Promise<void> {
    if (this.#elements.length > 0) await this.forceClear()
  }

  /** Also takes away marks that nobody here knows of. */
  async forceClear(): Promise<void> {
    if (!this.#native.clearHighlights) return
    const before = this.#elements
    try {
      const answer = await this.#native.clearHighlights()
      if (dataOf(answer) !== true) this.#reportError(errorsOf(answer))
      // Others may have been marked meanwhile.
      else if (this.#elements === before) this.#elements = []
    } catch (error) {
      this.#reportError(messageOf(error, 'Unknown error during clear highlights'))
    }
  }
}
