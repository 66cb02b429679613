import { captureFocusedElement } from '#main/control/accessibility'
import type { DictationRewriter } from '#main/speech/rewrite'
import type { DictatedText } from '#main/speech/typing'
import { type AccessibilityElement, isSameElement } from '#shared/accessibility'
import type { Clock } from '#shared/lib'
import { captureDictationContext } from './dictation-context.ts'
import { logRewrite } from './dictation-log.ts'

/** After a longer pause people begin something new. */
const CONTINUATION_MS = 60_000

/** Has texts rewritten that people dictate without holding keys, sentence by sentence. */
export class LiveRewrite {
  readonly #rewriter: DictationRewriter
  readonly #clock: Clock
  /** Where the last text was rewritten. What follows there belongs to it, however short. */
  #streamingRewrite: { readonly element: AccessibilityElement; readonly at: number } | null = null

  constructor(rewriter: DictationRewriter, clock: Clock) {
    this.#rewriter = rewriter
    this.#clock = clock
  }

  async rewriteUtterance(text: string): Promise<DictatedText> {
    const last = this.#streamingRewrite
    this.#streamingRewrite = null
    if (!this.#rewriter.isEnabled) return { text }
    const element = await captureFocusedElement()
    const continuation =
      element !== null &&
      last !== null &&
      this.#clock.now() - last.at < CONTINUATION_MS &&
      isSameElement(element, last.element)
    const place = element && { appName: element.appName, ...(element.domain && { domain: element.domain }) }
    if (!continuation && !this.#rewriter.isEligible(text, place)) return { text }
    const context = await captureDictationContext(element)
    const result = await this.#rewriter.rewrite(text, context, { continuation })
    logRewrite('streaming', result)
    if (result.rewritten && element) this.#streamingRewrite = { element, at: this.#clock.now() }
    return { text: result.text, paste: result.rewritten && result.code }
  }
}
