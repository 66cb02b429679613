/** Letters that differ in more than Markdown can tell. */
export const SEVERAL_LOOKS = 'letters of several looks'

/** What can't be changed without a loss, as a noun phrase for the model. */
export class TooComplexError extends Error {}
