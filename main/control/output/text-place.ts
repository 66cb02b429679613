import { isEqual } from 'es-toolkit'
import {
  CAN_TYPE_TIMEOUT_MS,
  hasTargetChanged,
  requestAccessibilityMethod,
} from '#main/control/accessibility'
import type { KeyboardResult } from '#main/keyboardWorker'
import type { AccessibilityElement, TextAtCaret } from '#shared/accessibility'
import { isTerminal } from '#shared/app-names'
import { type Clock, lettersOf, wait } from '#shared/lib'

/** Whoever writes or goes through a menu presses something again before that, and the program has followed them. */
const PAUSE_MS = 600
/** A window that comes up by itself is gone by then, or people stay there. */
const BACK_WITHIN_MS = 10_000
/** A program that hangs for longer gets nothing more. */
const ANSWERS_WITHIN_MS = 20_000
/** People read of no wait that is over before they have read it. */
const TOLD_AFTER_MS = 1000
/** So much of a line is looked at for the end of what was written there. Few write more in it meanwhile. */
const LINE_LENGTH = 200
const END_LENGTH = 20

/** How something went that was to be pressed or typed. */
export type Outcome = Pick<KeyboardResult, 'success' | 'rest' | 'heldUpBy'>

export type PlaceName = Pick<TextPlace, 'name'>

interface PlaceParts {
  readonly clock: Clock
  /** Lets keys and clicks go ahead of the text meanwhile. False when another text waits for its end. */
  readonly standBack: () => boolean
  /** Tells people that the text waits for them to pause. */
  readonly tellWaiting: (isWaiting: boolean) => void
}

/** Somebody who has gone to one of our own windows meanwhile gets nothing typed there. */
export const isSameField = (field: AccessibilityElement, now: AccessibilityElement): boolean =>
  now.appName === field.appName && !hasTargetChanged(field, now)

const lastLine = (text: string): string => /[^\r\n]*$/.exec(text)?.[0] ?? ''

/**
 * Where a text is being written, and how it ends there so far. Whatever holds it up, be it a press, another window or
 * another field: the rest follows once the person is back behind it, and goes nowhere else.
 */
export class TextPlace {
  /** Texts and keys with the same name go to the same window, or nowhere. */
  readonly name: string
  /** Missing while nobody can tell what has the focus. */
  readonly element: AccessibilityElement | undefined
  /** What stood around the caret at first, where somebody has asked that and the program tells. */
  around: TextAtCaret | null = null
  readonly #parts: PlaceParts
  /** The end of what was written there, and how long all of it is. */
  #end = ''
  #length = 0
  #hasLines = false
  #isLeft = false

  constructor(name: string, element: AccessibilityElement | undefined, parts: PlaceParts) {
    this.name = name
    this.element = element
    this.#parts = parts
  }

  /** How much was written there. */
  get length(): number {
    return this.#length
  }

  /** Something was pressed that doesn't belong to the text, or something else has the focus. */
  leave(): void {
    this.#isLeft = true
  }

  noteWritten(text: string): void {
    this.#length += text.length
    this.#hasLines ||= /[\r\n]/.test(text)
    this.#end = (this.#end + text).slice(-LINE_LENGTH)
  }

  /** Does something that belongs to the text, as soon as the person is there. True when it was done. */
  async run(act: () => Promise<Outcome>, over: AbortSignal): Promise<boolean> {
    const { clock, tellWaiting } = this.#parts
    const began = clock.now()
    let since = began
    let isTold = false
    try {
      while (!over.aborted) {
        const { success, heldUpBy }: Outcome = this.#isLeft ? { success: false } : await act()
        if (success) return true
        if (!heldUpBy && !this.#isLeft) return false
        if (heldUpBy === 'press') {
          since = clock.now()
          if (!isTold && since - began > TOLD_AFTER_MS) {
            isTold = true
            tellWaiting(true)
          }
        }
        if (!(await this.untilBack(over, since))) return false
      }
      return false
    } finally {
      if (isTold) tellWaiting(false)
    }
  }

  /** False when nobody is back in time, from the moment at which they were last there. */
  async untilBack(over: AbortSignal, since = this.#parts.clock.now()): Promise<boolean> {
    const { clock, standBack } = this.#parts
    for (;;) {
      await wait(clock, PAUSE_MS, over).catch(() => undefined)
      if (over.aborted) return false
      this.#isLeft = false
      const isBack = await this.#isBack()
      if (isBack && !this.#isLeft) return true
      const patience = isBack === null ? ANSWERS_WITHIN_MS : BACK_WITHIN_MS
      if (clock.now() - since > patience || !standBack()) return false
    }
  }

  /** Null when the program is too busy to tell. */
  async #isBack(): Promise<boolean | null> {
    const { element } = this
    if (!element) return true
    const timeoutMs = CAN_TYPE_TIMEOUT_MS
    const now = await requestAccessibilityMethod('getActiveElement', { timeoutMs })
    if (!now) return null
    const isSameElement = isEqual(now.runtimeIds, element.runtimeIds)
    // A paragraph of the same text is another line.
    if (!isSameField(element, now) || (now.wholeText && !isSameElement && !this.#hasLines)) return false
    // There nobody moves the caret by a click, and long lines are told as several.
    if (isTerminal({ appName: now.appName, field: now.name })) return true
    const args = { element: now, charactersBefore: LINE_LENGTH }
    const caret = await requestAccessibilityMethod('getTextAtCaret', { args, timeoutMs })
    if (!caret) return this.around ? null : true
    // The text would take its place.
    if (await requestAccessibilityMethod('getDocumentSelectedText', { timeoutMs })) return false
    // Some programs never tell what stands there.
    const isEmpty = isSameElement && caret.before + caret.behind === ''
    return (isEmpty && this.#length > 0) || this.#isBehind(caret)
  }

  /** Programs write some words otherwise than they were typed, and people may have gone on there themselves. */
  #isBehind({ before, behind }: TextAtCaret): boolean {
    const end = lettersOf(lastLine(this.#end).slice(-END_LENGTH))
    return lettersOf(lastLine(before)).includes(end) && behind === (this.around?.behind ?? behind)
  }
}
