import { requestAccessibilityMethod } from '#main/control/accessibility'
import type { AccessibilityElement } from '#shared/accessibility'
import { type Clock, wait } from '#shared/lib'

/** A program that hangs for longer gets nothing more, and other texts go on. */
const TAKING_LIMIT_MS = 5000
/** A field of one line takes no line breaks, and doesn't tell that it is one. */
const BREAK_LIMIT_MS = 1500
const LOOK_AGAIN_MS = 30

/** Emacs and Vim have kept their own meanings of Ctrl+V. */
const ownControlV = /emacs|\bg?vim\b/i

/** The keys that paste in the program of that element. */
export const pasteKeys = (
  { appName }: Pick<AccessibilityElement, 'appName'>,
  platform: NodeJS.Platform,
): readonly string[] => {
  if (platform === 'darwin') return ['cmd', 'v']
  return ownControlV.test(appName) ? ['shift', 'insert'] : ['ctrl', 'v']
}

/**
 * Tells when a program has taken what is pasted. It reads the clipboard only when it gets to it, and would find
 * there what the person had copied, perhaps a password, if that came back before.
 */
export class PastedText {
  readonly #clock: Clock
  /** Some editors tell a text that never changes, and nobody should wait there each time. */
  readonly #untold = new Set<string>()

  constructor(clock: Clock) {
    this.#clock = clock
  }

  /** Gives what the paste action gives, once the field's text has changed. */
  async untilTaken(
    field: AccessibilityElement,
    text: string,
    paste: () => Promise<boolean>,
  ): Promise<boolean> {
    const place = `${field.processId} ${field.domain}`
    if (this.#untold.has(place)) return paste()
    const isBreak = !text.trim()
    const options = { args: { element: field }, timeoutMs: TAKING_LIMIT_MS }
    const read = () => requestAccessibilityMethod('getElementText', options)
    const before = await read()
    if (!(await paste())) return false
    if (before === null) return true
    const end = this.#clock.now() + (isBreak ? BREAK_LIMIT_MS : TAKING_LIMIT_MS)
    let now = await read()
    // A program that hangs may tell nothing at all.
    while ((now === null || now === before) && this.#clock.now() < end) {
      await wait(this.#clock, LOOK_AGAIN_MS)
      now = await read()
    }
    if (now === before && !isBreak) this.#untold.add(place)
    return true
  }
}
