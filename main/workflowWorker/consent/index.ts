/** Finds out whether a text, a key or a press would run a command, to which the person has to agree. */
export { consentToKeys, consentToPress, consentToText, typedLinesOf } from './consent.ts'
