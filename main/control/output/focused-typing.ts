import type { BrowserWindow } from 'electron'
import {
  CAN_TYPE_TIMEOUT_MS,
  hasTargetChanged,
  requestAccessibilityMethod,
} from '#main/control/accessibility'
import { sendToRenderer } from '#main/shell/ipc'
import type { AccessibilityElement } from '#shared/accessibility'
import { canonicalKey } from '#shared/devices/key-names'
import { publish, subscribe } from '#shared/events'
import { type Clock, createUUID } from '#shared/lib'
import type { CaptureMode } from '#shared/outputs'
import type { InputOrder } from './input-order.ts'

/** Keys that press whatever has the focus. */
const pressingKeys: readonly string[] = ['enter', 'numpad_enter', 'space']
/** What follows a text that fast belongs to it. */
const SAME_BREATH_MS = 500
/** How long a program may take to move the focus after a tab. */
const FOCUS_CHANGE_MS = 100

interface TypingParts {
  readonly order: InputOrder
  readonly clock: Clock
  /** Keeps what finds no place. */
  readonly panelWindow: () => BrowserWindow | null
  /** Whether it can be told now if the focus takes text. */
  readonly isFocusKnown: () => boolean
  /** These act at once, whatever has the focus. */
  readonly type: (text: string, applyDictationCorrections: boolean) => Promise<boolean>
  readonly pressTab: () => Promise<boolean>
  readonly abort: () => void
}

interface FocusedText {
  readonly text: string
  readonly capture: CaptureMode | undefined
  /** Aborts when everything that is being typed is to end. */
  readonly signal: AbortSignal
  readonly isCancelled?: () => boolean
  readonly type: (element: AccessibilityElement) => Promise<boolean>
}

/** Types only where the focus takes text: on a button each blank would be a press. */
export class FocusedTyping {
  readonly #parts: TypingParts
  /** Replaced when everything that is being typed is ended. */
  #typing = new AbortController()
  /** True while an action begins that types only where the focus is now. */
  staysInWindow = false
  /** When a text last found no place. */
  #keptAt = Number.NEGATIVE_INFINITY

  constructor(parts: TypingParts) {
    this.#parts = parts
  }

  /** Ends whatever is being typed, and what still waits for its turn. */
  abort(): void {
    this.#typing.abort()
    this.#typing = new AbortController()
    this.#parts.abort()
  }

  /**
   * Stops when the person goes elsewhere. What isn't typed whole is kept in the panel, unless somebody wanted
   * it to end; true when the text is in either place.
   */
  act(
    text: string,
    type: () => Promise<boolean>,
    isCancelled?: () => boolean,
    capture?: CaptureMode,
  ): Promise<boolean> {
    const { signal } = this.#typing
    return this.#parts.order.runText(async () => {
      const outcome = await this.#typeWhereTaken({ text, capture, signal, isCancelled, type })
      return outcome !== 'ended'
    })
  }

  /**
   * The same for a text that is known. A tab in it may lead to the next field of a form, but also to a button,
   * on which the next blank would be a press. Where it leads nowhere it is a sign like others.
   */
  type(text: string, applyDictationCorrections: boolean, capture?: CaptureMode): Promise<boolean> {
    const { order, clock, pressTab } = this.#parts
    const { signal } = this.#typing
    return order.runText(async () => {
      let rest = text
      let field: AccessibilityElement | null = null
      do {
        let piece = rest
        const former: AccessibilityElement | null = field
        const type = (element: AccessibilityElement) => {
          if (!former || hasTargetChanged(former, element)) [piece = ''] = rest.split('\t', 1)
          field = element
          return this.#parts.type(piece, applyDictationCorrections)
        }
        const outcome = await this.#typeWhereTaken({ text: rest, capture, signal, type })
        if (outcome !== 'typed') return outcome === 'kept'
        if (piece === rest) return true
        await pressTab()
        await new Promise<void>((resolve) => clock.after(FOCUS_CHANGE_MS, resolve))
        rest = rest.slice(piece.length + 1)
      } while (rest)
      return true
    })
  }

  /** As above, but while nobody can tell what has the focus the text goes wherever that is. */
  typeOrKeep(text: string, applyDictationCorrections: boolean, capture: CaptureMode): Promise<boolean> {
    const { order, isFocusKnown } = this.#parts
    if (isFocusKnown()) return this.type(text, applyDictationCorrections, capture)
    const { signal } = this.#typing
    return order.runText(async () => {
      if (signal.aborted) return false
      if (await this.#parts.type(text, applyDictationCorrections)) return true
      if (!signal.aborted) this.#keep(text, capture)
      return !signal.aborted
    })
  }

  /**
   * "Yes, thanks" and Enter is one thing. Where the text found no place, the Enter would press a button that
   * has nothing to do with it.
   */
  belongsToKeptText(keys: readonly string[]): boolean {
    const isSameBreath = this.#parts.clock.now() - this.#keptAt < SAME_BREATH_MS
    return isSameBreath && keys.some((key) => pressingKeys.includes(canonicalKey(key)))
  }

  async #typeWhereTaken({
    text,
    capture = 'addToPrevious',
    signal,
    isCancelled = () => false,
    type,
  }: FocusedText): Promise<'typed' | 'kept' | 'ended'> {
    if (signal.aborted) return 'ended'
    let isKept = false
    const keep = () => {
      if (!isKept) this.#keep(text, capture)
      isKept = true
      return 'kept' as const
    }
    const trackId = createUUID()
    const stopListening = subscribe('accessibilityAnchorChange', (left) => {
      if (left.trackId !== trackId) return
      this.#parts.abort()
      // The whole text: its end may have arrived elsewhere.
      keep()
    })
    try {
      const element = await requestAccessibilityMethod('canType', {
        args: { norvantaFocus: 'respect', trackId },
        timeoutMs: CAN_TYPE_TIMEOUT_MS,
      })
      if (isCancelled() || signal.aborted) return 'ended'
      if (!element) return keep()
      sendToRenderer(this.#parts.panelWindow(), 'typing-target-recovered')
      const isTyped = await this.#typeInWindow(() => type(element))
      if (isKept) return 'kept'
      if (isTyped) return 'typed'
      return signal.aborted ? 'ended' : keep()
    } finally {
      stopListening()
      publish('stopAnchorTracking', { trackId })
    }
  }

  /** What the action types at once ends with the window, before anybody can tell that the focus has gone. */
  #typeInWindow(type: () => Promise<boolean>): Promise<boolean> {
    this.staysInWindow = true
    try {
      return type()
    } finally {
      this.staysInWindow = false
    }
  }

  #keep(text: string, capture: CaptureMode): void {
    this.#keptAt = this.#parts.clock.now()
    sendToRenderer(this.#parts.panelWindow(), 'typing-captured', { text, capture })
  }
}
