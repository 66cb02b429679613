/** Letters that differ in more than Markdown can tell. */
export const SEVERAL_LOOKS = 'letters of several looks'
export const PAGE_BREAKS = 'page breaks'
export const FULL_CELLS = 'cells with several paragraphs'

/** Whoever takes a text out doesn't care how it looked. */
export const isOnlyLook = (reason: string): boolean =>
  [SEVERAL_LOOKS, PAGE_BREAKS, FULL_CELLS].includes(reason)

/** Of all that a row would lose, what matters most. */
export const mostKept = (reasons: readonly string[]): { readonly keeps?: string } => {
  const keeps = reasons.find((reason) => !isOnlyLook(reason)) ?? reasons[0]
  return keeps === undefined ? {} : { keeps }
}

/** What can't be changed without a loss, as a noun phrase for the model. */
export class TooComplexError extends Error {}
