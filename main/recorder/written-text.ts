import type { SnapshotNode } from '#shared/accessibility'
import type { RecordedEvent, RecordedKey, RecordedText } from '#shared/recorder'
import { commonEnds } from './common-ends.ts'
import type { RecordedScreen } from './screen.ts'

/** A program shows a letter a moment after its key, and nobody wants to read the field after each. */
const PAUSE_MS = 200
/** Others may hold a whole book. */
const readable = /^(?:edit|combobox)$/i
/** One of these signs takes several keys. */
const composed = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]/u

/** What was written into a text with so many keys. */
export const insertedText = (before: string, after: string, keys: number): string => {
  const [old, now] = [[...before], [...after]]
  const { start, end } = commonEnds(old, now)
  // A text that takes the place of another one may begin or end as that did.
  let missing = composed.test(after) ? 0 : Math.max(0, keys - (now.length - start - end))
  const more = Math.min(start, missing)
  missing -= more
  return now.slice(start - more, now.length - Math.max(0, end - missing)).join('')
}

/** Stands for a key that has no sign on a US keyboard. */
const UNKNOWN = '\0'

/** What the keys would type on a US keyboard. */
const typedBy = (keys: readonly RecordedKey[]): string => {
  const typed: string[] = []
  for (const { keyName, char = UNKNOWN } of keys)
    if (keyName === 'Backspace') typed.pop()
    else typed.push(char)
  return typed.join('')
}

/**
 * Reads in the field what somebody has typed there. The hook only knows the places of the keys, which are other letters
 * on most keyboards, and signs of several keys and corrections by the program are seen nowhere else.
 */
export class WrittenText {
  readonly #screen: RecordedScreen
  readonly #keys: RecordedKey[] = []
  #field: SnapshotNode | null = null
  /** The field was found while somebody typed, and nobody knows what stood in it before. */
  #isLate = false
  #read: { readonly keys: number; readonly text: string } | null = null
  #stopTimer: () => void = () => undefined
  /** The person went about in the text, or pasted something. */
  #isScattered = false

  constructor(screen: RecordedScreen) {
    this.#screen = screen
  }

  /** The field as it is before anything is typed. Fields that hide their text are never read. */
  begin(field: SnapshotNode): void {
    if (this.#field || !readable.test(field.controlType)) return
    this.#field = field
    this.#isLate = this.#keys.length > 0
  }

  press(key: RecordedKey): void {
    this.#keys.push(key)
    this.#stopTimer()
    this.#stopTimer = this.#screen.clock.after(PAUSE_MS, () => void this.#look())
  }

  scatter(): void {
    this.#isScattered = true
  }

  /** The person goes elsewhere. */
  end(): Promise<void> {
    this.#stopTimer()
    return this.#look()
  }

  /** Puts the text in the place of its keys, where they say something else. Gives the keys that are left over. */
  replaceKeys(): readonly RecordedEvent[] {
    const [first, ...others] = this.#keys
    const isKnown = this.#read?.keys === this.#keys.length && !this.#isScattered
    if (!first || !this.#field || !this.#read || !isKnown || this.#keys.some(({ redacted }) => redacted))
      return []
    const typed = typedBy(this.#keys)
    const { text } = this.#read
    // A text that isn't longer than what was typed has nothing else in it.
    const before = this.#isLate && [...text].length <= typed.length ? '' : (this.#field.value ?? '')
    if (text.includes(typed) || text === before || (this.#isLate && before)) return []
    const written = insertedText(before, text, typed.replaceAll(UNKNOWN, '').length)
    if (!written.trim()) return []
    const { char: _char, keyName: _name, modifiers: _modifiers, ...event } = first
    for (const name of ['char', 'keyName', 'modifiers'] as const) delete first[name]
    Object.assign(first, { ...event, type: 'text', text: written } satisfies RecordedText)
    return others
  }

  async #look(): Promise<void> {
    const keys = this.#keys.length
    if (!this.#field || keys === 0 || this.#read?.keys === keys) return
    const text = await this.#screen.textOf(this.#field)
    // A form that was sent may be empty again.
    if (text) this.#read = { keys, text }
  }
}
