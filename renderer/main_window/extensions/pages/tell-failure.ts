import { publish } from '#shared/events'
import { i18n } from '#shared/localization'

/** Says that everything is as it was before. */
export const tellFailure = (error: unknown): void => {
  console.error('An extension could not be changed:', error)
  publish('alertError', { message: i18n.t('common:extensions.failed') })
}
