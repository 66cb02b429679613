import { createLogger } from '#main/node'
import { countWords } from '#shared/lib'
import { UNSPACED_SCRIPT } from '#shared/speech'
import { acceptRewrite } from './accept-rewrite.ts'
import {
  type GenerationTask,
  generateRewrite,
  REWRITE_MAX_DURATION_MS,
  RewriteTimeoutError,
} from './generate-rewrite.ts'
import { buildRewriteMessages, type RewriteRequest } from './prompt.ts'
import type {
  DictationContext,
  DictationRewriteParts,
  DictationRewriteResult,
  DictationRewriter,
  RewriteSkipReason,
} from './records.ts'
import { joinDictationParts, splitDictationParts } from './split-dictation.ts'
import { isCodeTarget, isSingleLineTarget, isUnsafeTarget } from './targets.ts'

const logger = createLogger('[DictationRewrite]:')

/** From so many words on, a dictation is worth the wait for its rewriting. It is about twelve seconds of speech. */
export const DICTATION_REWRITE_MIN_WORDS = 30
const DEFAULT_CONTEXT_SIZE = 4096
const EXISTING_TEXT_LENGTH = 1500
const LEAST_PART_LENGTH = 300
const MOST_PART_LENGTH = 2400
/** Kept free in the model's context. */
const SPARE_TOKENS = 256

type Target = DictationContext | null | undefined
type Surroundings = Omit<RewriteRequest, 'part' | 'context' | 'isContinuation' | 'isMoreToFollow'>
interface Dictation extends Pick<GenerationTask, 'endpoint' | 'contextSize'> {
  readonly context: Target
  readonly surroundings: Surroundings
  readonly isContinuation: boolean
  /** When the person has waited long enough. */
  readonly end: number
}

type PartOutcome = { readonly text: string } | { readonly failure: 'timeout' | 'failed' | 'rejected' }

/** The text's end, without half a character. */
const lastCharacters = (text: string, count: number): string =>
  text.slice(-count).replace(/^[\udc00-\udfff]/, '')

const withExistingText = (context: Target, existingText: string): DictationContext => ({
  ...context,
  existingText: lastCharacters(existingText, EXISTING_TEXT_LENGTH),
})

/** What a character takes at the most when the model reads it, and when it writes it. */
const tokensPerCharacter = (text: string) =>
  UNSPACED_SCRIPT.test(text) ? { read: 1, written: 1 } : { read: 1 / 3, written: 1 / 2 }

/** How long a part may be, so that it and its rewriting fit the model. */
const partBudget = (
  text: string,
  contextSize: number,
  context: Target,
  surroundings: Surroundings,
): number => {
  const messages = buildRewriteMessages({
    ...surroundings,
    part: '',
    context,
    isContinuation: true,
    isMoreToFollow: true,
  })
  const overhead = messages.reduce((sum, { content }) => sum + content.length, 0) / 3
  const { read, written } = tokensPerCharacter(text)
  const length = Math.floor((contextSize - overhead - SPARE_TOKENS) / (read + written))
  return Math.min(MOST_PART_LENGTH, Math.max(LEAST_PART_LENGTH, length))
}

const replyLimit = (contextSize: number, part: string, isCode: boolean): number =>
  Math.min(
    Math.floor(contextSize / 2),
    isCode
      ? Math.max(512, 2 * part.length)
      : Math.max(256, Math.ceil(part.length * tokensPerCharacter(part).written) + 128),
  )

interface Services extends DictationRewriteParts {
  /** Has the model write a reply. */
  readonly generate?: (task: GenerationTask) => Promise<string>
}

/** Has the model on this computer rewrite what was dictated. At the worst the text is typed as it was said. */
export class DictationRewrite implements DictationRewriter {
  readonly #services: Services

  constructor(services: Services) {
    this.#services = services
  }

  get isEnabled(): boolean {
    return this.#services.isEnabled()
  }

  isEligible(text: string): boolean {
    return this.isEnabled && countWords(text) >= DICTATION_REWRITE_MIN_WORDS
  }

  async rewrite(
    text: string,
    context?: Target,
    { continuation = false } = {},
  ): Promise<DictationRewriteResult> {
    const release = this.isEnabled ? this.#services.holdInteractive?.() : undefined
    try {
      return await this.#rewriteNow(text, context, continuation)
    } finally {
      release?.()
    }
  }

  async #rewriteNow(text: string, context: Target, isContinuation: boolean): Promise<DictationRewriteResult> {
    const began = performance.now()
    const body = text.trim()
    const code = isCodeTarget(context)
    const resultOf = (
      outcome: Pick<DictationRewriteResult, 'text' | 'rewritten' | 'skipped' | 'parts'>,
    ): DictationRewriteResult => ({
      ...outcome,
      code,
      words: countWords(body),
      rewriteMs: Math.round(performance.now() - began),
      ...(context?.appName && { target: context.appName }),
    })
    const skip = (skipped: RewriteSkipReason) => resultOf({ text, rewritten: false, skipped })

    if (!this.isEnabled) return skip('disabled')
    if (!body || !(isContinuation || this.isEligible(body))) return skip('short')
    if (isUnsafeTarget(context)) return skip('unsafe-target')
    const endpoint = await this.#services.getEndpoint().catch(() => null)
    if (!endpoint) return skip('unavailable')

    const contextSize = this.#services.getSlotContextSize() || DEFAULT_CONTEXT_SIZE
    const near = context?.existingText ? withExistingText(context, context.existingText) : context
    const surroundings = this.#surroundings()
    const parts = code ? [body] : splitDictationParts(body, partBudget(body, contextSize, near, surroundings))
    const { finished, rewritten, failure } = await this.#rewriteParts(parts, {
      context: near,
      surroundings,
      isContinuation,
      endpoint,
      contextSize,
      end: began + REWRITE_MAX_DURATION_MS,
    })
    const { length } = parts
    if (rewritten === 0)
      return resultOf({ text, rewritten: false, skipped: failure ?? 'failed', parts: length })
    const leadingSpace = code ? '' : text.slice(0, text.length - text.trimStart().length)
    return resultOf({ text: leadingSpace + finished, rewritten: true, parts: length })
  }

  /** One after another, since each goes on from the one before. Those that fail stay as they were said. */
  async #rewriteParts(
    parts: readonly string[],
    { context, surroundings, isContinuation, end, ...server }: Dictation,
  ): Promise<{ finished: string; rewritten: number; failure?: RewriteSkipReason }> {
    const texts: string[] = []
    const finished = () => joinDictationParts(texts, isSingleLineTarget(context))
    const isCode = isCodeTarget(context)
    let rewritten = 0
    let failure: RewriteSkipReason | undefined
    for (const [index, part] of parts.entries()) {
      const isFirst = index === 0
      const soFar = [context?.existingText, finished()].filter(Boolean).join('\n')
      const request: RewriteRequest = {
        ...surroundings,
        part,
        context: isFirst ? context : withExistingText(context, soFar),
        isContinuation: isContinuation || !isFirst,
        isMoreToFollow: index < parts.length - 1,
      }
      const outcome = await this.#rewritePart(request, {
        ...server,
        maxNewTokens: replyLimit(server.contextSize, part, isCode),
        maxDurationMs: Math.max(0, end - performance.now()),
      })
      const isRewritten = 'text' in outcome
      texts.push(isRewritten ? outcome.text : part)
      if (isRewritten) rewritten++
      else {
        failure ??= outcome.failure
        if (outcome.failure === 'rejected') continue
        // What went wrong with the model itself would go wrong again, and somebody waits for the text.
        texts.push(...parts.slice(index + 1))
        break
      }
    }
    return { finished: finished(), rewritten, ...(failure && { failure }) }
  }

  #surroundings(): Surroundings {
    const { getUserPreferences, getUserName, getVocabulary } = this.#services
    return {
      userPreferences: getUserPreferences?.(),
      userName: getUserName?.(),
      vocabulary: getVocabulary?.(),
    }
  }

  async #rewritePart(request: RewriteRequest, task: Omit<GenerationTask, 'messages'>): Promise<PartOutcome> {
    const { part, context } = request
    const { generate = generateRewrite } = this.#services
    try {
      const reply = await generate({ ...task, messages: buildRewriteMessages(request) })
      const text = acceptRewrite(reply, part, context)
      if (text !== null) return { text }
    } catch (error) {
      logger.warn('rewrite failed, typing the transcript as dictated', error)
      return { failure: error instanceof RewriteTimeoutError ? 'timeout' : 'failed' }
    }
    logger.warn(`discarded a rewrite that drifted from the dictation (${countWords(part)} words)`)
    return { failure: 'rejected' }
  }
}
