import { DownloadError } from '#main/downloads'
import { type LlamaCrashInfo, UnsupportedOSVersionError } from '#main/model-runtime/server'
import { i18n } from '#shared/localization'
import { isNetworkError } from '#shared/models'

/** What goes wrong with a text, as people are told of it. */

/** The server has ended, or answers in a way that only a new one mends. */
export const isServerLost = (message: string): boolean =>
  isNetworkError(message) || /terminated|produced no output|llama-server responded 5\d\d/i.test(message)

export const serverLossText = (message: string, crash: LlamaCrashInfo | null): string => {
  if (crash?.likelyDriverCrash) return i18n.t('common:textGeneration.failure.driver')
  if (crash?.likelyOOM) return i18n.t('common:textGeneration.failure.memory')
  if (message.includes('produced no output')) return i18n.t('common:textGeneration.failure.silent')
  return i18n.t('common:textGeneration.failure.stopped')
}

export const generationFailureText = (message: string): string =>
  message.includes('exceed_context_size')
    ? i18n.t('common:textGeneration.failure.tooLong')
    : i18n.t('common:textGeneration.failure.failed')

/** The model couldn't be brought to run. */
export const startFailureText = (error: unknown): string => {
  if (error instanceof UnsupportedOSVersionError)
    return i18n.t('common:textGeneration.failure.oldSystem', { version: error.requiredVersion })
  if (!(error instanceof DownloadError)) return i18n.t('common:textGeneration.failure.start')
  return error.failure.reason === 'no-space'
    ? i18n.t('common:textGeneration.failure.noSpace')
    : i18n.t('common:textGeneration.failure.download')
}
