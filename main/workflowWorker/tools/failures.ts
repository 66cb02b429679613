import { restrictionCodes } from './call-guard.ts'

const openings = [
  'Tool error',
  'Error',
  'ERROR',
  'Failed to',
  'Element ".*" not found',
  String.raw`Multiple elements \(\d+\) match`,
  ...Object.values(restrictionCodes),
]
const failure = new RegExp(`^(?:${openings.join('|')})(?!\\w)`, 's')

/** Whether a tool's answer says that nothing was done. */
export const reportsFailure = (answer: string): boolean => failure.test(answer)
