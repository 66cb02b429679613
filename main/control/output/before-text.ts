import { requestAccessibilityMethod } from '#main/control/accessibility'
import type { AccessibilityElement } from '#shared/accessibility'
import type { Clock } from '#shared/lib'

/** Nobody waits longer for a text that is ready. */
const LOOK_MS = 500
/** So long a program may take to show what was typed. */
const TAKING_MS = 1000

const isVisible = (text: string | null): boolean => /[^\s\p{Cc}\p{Cf}]/u.test(text ?? '')

const placeOf = ({ processId, domain }: AccessibilityElement): string => `${processId} ${domain}`

interface Written {
  readonly field: AccessibilityElement
  readonly text: string
  readonly at: number
}

/** Knows what stands right before the next text. */
export class BeforeText {
  readonly #clock: Clock
  /** Programs that tell what stands in their fields. */
  readonly #telling = new Set<string>()
  /** What was written last in each program. */
  readonly #written = new Map<string, Written>()

  constructor(clock: Clock) {
    this.#clock = clock
  }

  note(text: string, field: AccessibilityElement): void {
    if (text) this.#written.set(placeOf(field), { field, text, at: this.#clock.now() })
  }

  /** Gives the character, an empty text where nothing stands there, and null when nobody knows. */
  async look(field: AccessibilityElement): Promise<string | null> {
    const place = placeOf(field)
    const last = this.#written.get(place)
    if (last && this.#clock.now() - last.at < TAKING_MS) return last.text.slice(-1)
    const ask = (method: 'getCharacterBeforeCaret' | 'getElementText', element: AccessibilityElement) =>
      requestAccessibilityMethod(method, { args: { element }, timeoutMs: LOOK_MS })
    const character = await ask('getCharacterBeforeCaret', field)
    // Editors that draw their text themselves look empty to everybody else, and words would run into each other.
    if (isVisible(character) || (last && isVisible(await ask('getElementText', last.field))))
      this.#telling.add(place)
    return last && !this.#telling.has(place) ? null : character
  }
}
