/** True for what may leave the application for a browser: http and https, nothing else. */
export const isWebAddress = (address: string): boolean =>
  URL.canParse(address) && ['http:', 'https:'].includes(new URL(address).protocol)

/** A link that was found in a text, without what only ends the sentence around it. */
export const trimSentencePunctuationFromUrl = (text: string): string =>
  /^(https?:\/\/|www\.|mailto:|tel:)/i.test(text) ? text.replace(/[.,;:!?]+$/, '') : text
