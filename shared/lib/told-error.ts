import { messageOf } from './message-of.ts'

/** Its message is for people, in their language. It keeps its name on the way to a window. */
export class ToldError extends Error {
  override readonly name = 'ToldError'
}

/** What people are told of a failure; null when its message is for developers. */
export const toldText = (error: unknown): string | null => {
  if (error instanceof ToldError) return error.message
  return /^Error invoking remote method '.*?': ToldError: (.*)$/s.exec(messageOf(error))?.[1] ?? null
}
