import { restrictionCodes } from './call-guard.ts'

const openings = [
  'Tool error',
  'Error',
  'ERROR',
  'Failed to',
  'Could not',
  // A document that stays as it is, or that has no text. One that can only be read isn't a failure.
  'DOCUMENT_COMPLEX:(?= "| This [^.]* no extractable text)',
  "It looks like you're not signed in",
  String.raw`\w+ was not run:`,
  'Element ".*" not found',
  String.raw`Multiple elements \(\d+\) match`,
  ...Object.values(restrictionCodes),
]
const failure = new RegExp(`^(?:${openings.join('|')})(?!\\w)`, 's')

/** Whether a tool's answer says that nothing was done. */
export const reportsFailure = (answer: string): boolean => failure.test(answer)
