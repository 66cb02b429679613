/** What a request is about besides the words that were written for it. */
export { type CopyFallback, mergeAttachments, resolveContext } from './resolve-context.ts'
