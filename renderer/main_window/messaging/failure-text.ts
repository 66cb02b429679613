import { messageOf } from '#shared/lib'

/** What went wrong, without the words that a request to the main process puts before it. */
export const failureText = (error: unknown): string =>
  messageOf(error).replace(/^Error invoking remote method '.*?': (?:Error: )?/, '')
