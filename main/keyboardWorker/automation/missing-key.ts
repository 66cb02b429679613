/** The keyboard has no such key, so it can't be down either. */
export class MissingKeyError extends Error {}
