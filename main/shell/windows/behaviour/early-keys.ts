import type { WebContents } from 'electron'

/** Whoever has waited for so long writes elsewhere. */
const LONGEST_WAIT_MS = 15_000

/** Keeps what somebody writes for a page that is still on its way. */
export class EarlyKeys {
  /** Null while nobody has asked for the page. */
  #text: string | null = null
  #late: NodeJS.Timeout | undefined

  get isKeeping(): boolean {
    return this.#text !== null
  }

  begin(): void {
    clearTimeout(this.#late)
    this.#text ??= ''
    this.#late = setTimeout(() => this.end(), LONGEST_WAIT_MS)
  }

  follow(contents: WebContents): void {
    contents.on('before-input-event', (event, { type, key, control, alt, meta }) => {
      if (this.#text === null || type !== 'keyDown' || control || alt || meta) return
      event.preventDefault()
      if (key === 'Backspace') this.#text = [...this.#text].slice(0, -1).join('')
      // Other keys have names of several letters.
      else if ([...key].length === 1) this.#text += key
    })
  }

  /** Gives the text once, and null when nobody has asked for the page. */
  take(): string | null {
    const text = this.#text
    if (text) this.#text = ''
    return text
  }

  end(): void {
    clearTimeout(this.#late)
    this.#text = null
  }
}
