/** What a text task is about besides the words that were written for it. */
export { resolveContext } from './resolve-context.ts'
