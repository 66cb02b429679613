import { pageValues } from '#renderer/messaging'

/**
 * Says in debug mode why something that was said or written did what it did, or nothing. It never tells the words: people
 * speak of private things, and spell their passwords.
 */
export const explain = (why: string): void => {
  if (pageValues().IsDebugMode) console.info(`[Commands] ${why}`)
}
