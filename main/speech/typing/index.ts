/**
 * Types what people dictate, one text after another, however it was understood.
 *
 * For others:
 * - `DictationTyping`: typing what people said, in the order in which they said it
 */

/** @public Whoever rewrites live dictation gives such a function. */
export type { DictatedText, OutputTransform } from './dictation-typing.ts'
export { DictationTyping } from './dictation-typing.ts'
