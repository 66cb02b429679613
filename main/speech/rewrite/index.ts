/** Makes of a long dictation what the person meant to write. */
export { DICTATION_REWRITE_MIN_WORDS, DictationRewrite } from './dictation-rewrite.ts'
export { generateRewrite } from './generate-rewrite.ts'
export type {
  DictationContext,
  DictationRewriteResult,
  DictationRewriter,
} from './records.ts'
