import type { LlamaEndpoint } from '#shared/models'

/** Where a dictated text is going to stand, as far as the program there tells. */
export interface DictationContext {
  readonly appName?: string
  /** Of the web page that the field belongs to. */
  readonly domain?: string
  readonly fieldName?: string
  /** In the words of Windows: "Edit", "Document". */
  readonly controlType?: string
  /** What the field holds already. */
  readonly existingText?: string
}

/** Why a text is typed as it was said. */
export type RewriteSkipReason =
  'disabled' | 'short' | 'unsafe-target' | 'unavailable' | 'timeout' | 'failed' | 'rejected'

export interface DictationRewriteResult {
  /** To be typed: what was said, unless some of it was rewritten. */
  readonly text: string
  readonly rewritten: boolean
  /** Missing when some of it was rewritten. */
  readonly skipped?: RewriteSkipReason
  /** It goes into program code, where typing could change it: paste it. */
  readonly code: boolean
  /** The program's name. */
  readonly target?: string
  readonly words: number
  readonly rewriteMs: number
  /** Into how many the text was cut. */
  readonly parts?: number
}

export interface DictationRewriteParts {
  readonly isEnabled: () => boolean
  readonly getUserPreferences?: () => string | undefined
  /** The first name. */
  readonly getUserName?: () => string | undefined
  /** Words and names to spell exactly so. */
  readonly getVocabulary?: () => readonly string[]
  /** Where the model server answers; null when it didn't come up. Whoever gives it limits the wait. */
  readonly getEndpoint: () => Promise<LlamaEndpoint | null>
  /** What the server holds, in tokens. */
  readonly getSlotContextSize: () => number | null | undefined
  /** Gives the model server priority until what it returns is called. */
  readonly holdInteractive?: () => () => void
}

/** Has a model make of a dictated text what the person meant to write. */
export interface DictationRewriter {
  readonly isEnabled: boolean
  /** Whether it is worth the wait, so that the person can be told of it. */
  isEligible(text: string, context?: DictationContext | null): boolean
  /**
   * Never rejects: whatever goes wrong, the text comes back as it was said. With `continuation` it goes on from
   * a text that was rewritten just before, and may be short.
   */
  rewrite(
    text: string,
    context?: DictationContext | null,
    options?: { readonly continuation?: boolean },
  ): Promise<DictationRewriteResult>
}
