import { requestAccessibilityMethod } from '#main/control/accessibility'
import type { AccessibilityElement } from '#shared/accessibility'
import type { Clock } from '#shared/lib'

/** Nobody waits longer for a text that is ready. */
const LOOK_MS = 500
/** So long a program may take to show what was typed. */
const TAKING_MS = 1000

const isVisible = (text: string | null): boolean => /[^\s\p{Cc}\p{Cf}]/u.test(text ?? '')

const placeOf = ({ processId, domain }: AccessibilityElement): string => `${processId} ${domain}`

/** Knows what stands right before the next text. */
export class BeforeText {
  readonly #clock: Clock
  /** Programs that tell what stands in their fields. */
  readonly #telling = new Set<string>()
  /** Where something was written last, in each program. */
  readonly #fields = new Map<string, AccessibilityElement>()
  /** Written a moment ago, and nothing was done since. */
  #latest: { readonly text: string; readonly place: string; readonly at: number } | null = null

  constructor(clock: Clock) {
    this.#clock = clock
  }

  noteText(text: string, field: AccessibilityElement): void {
    if (!text) return
    const place = placeOf(field)
    this.#fields.set(place, field)
    this.#latest = { text, place, at: this.#clock.now() }
  }

  /** A key or a click may delete what was written, or go elsewhere. */
  noteAct(): void {
    this.#latest = null
  }

  /** Gives the character, an empty text where nothing stands there, and null when nobody knows. */
  async look(field: AccessibilityElement): Promise<string | null> {
    const place = placeOf(field)
    const latest = this.#latest
    if (latest?.place === place && this.#clock.now() - latest.at < TAKING_MS) return latest.text.slice(-1)
    const ask = (method: 'getCharacterBeforeCaret' | 'getElementText', element: AccessibilityElement) =>
      requestAccessibilityMethod(method, { args: { element }, timeoutMs: LOOK_MS })
    const character = await ask('getCharacterBeforeCaret', field)
    // Editors that draw their text themselves look empty to everybody else, and words would run into each other.
    const last = this.#fields.get(place)
    if (isVisible(character) || (last && isVisible(await ask('getElementText', last))))
      this.#telling.add(place)
    return last && !this.#telling.has(place) ? null : character
  }
}
