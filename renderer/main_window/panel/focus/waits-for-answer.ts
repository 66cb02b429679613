/**
 * Marks what asks or offers something in the panel. People answer it by the names of its buttons from any program, since
 * it often comes of what they said there.
 */
export const WAITS_FOR_ANSWER = { 'data-waits-for-answer': '' }

/** What waits now, the lowest first. */
export const findWaiting = (): readonly HTMLElement[] =>
  [...document.querySelectorAll<HTMLElement>('[data-waits-for-answer]')].reverse()
