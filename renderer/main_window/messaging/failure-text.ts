import { messageOf, toldText } from '#shared/lib'
import { withDetail } from '#shared/localization'

/** What went wrong, without the words that a request to the main process puts before it. */
export const failureText = (error: unknown): string =>
  messageOf(error).replace(/^Error invoking remote method '.*?': (?:Error: )?/, '')

/** A failure for people: its own words where they are meant for them, else the sentence with those words beside it. */
export const tellableFailure = (sentence: string, error: unknown): string =>
  toldText(error) ?? withDetail(sentence, failureText(error))
