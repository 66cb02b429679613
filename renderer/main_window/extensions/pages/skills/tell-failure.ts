import { publish } from '#shared/events'
import { i18n } from '#shared/localization'

/** Says that the library is as it was before. */
export const tellFailure = (error: unknown): void => {
  console.error('A skill could not be changed:', error)
  publish('alertError', { message: i18n.t('common:skills.failed') })
}
