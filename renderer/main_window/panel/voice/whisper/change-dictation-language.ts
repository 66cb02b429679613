import { useAlertsStore } from '#renderer/alerts'
import { invokeFromRenderer } from '#renderer/messaging'
import { i18n } from '#shared/localization'
import { type DictationLanguageCommand, languageDisplayName } from '#shared/speech'

/** Has Whisper write in the language that somebody asked for, and says which one that is. */
export const changeDictationLanguage = async (command: DictationLanguageCommand): Promise<void> => {
  const { showSuccess, showWarning } = useAlertsStore.getState()
  const { language, changed, noPrevious } = await invokeFromRenderer('whisper-change-language', command)
  if (noPrevious) return showWarning(i18n.t('common:dictation.language.noSecondLanguage'))
  const outcome = i18n.t(`common:dictation.language.${changed ? 'switched' : 'unchanged'}`, {
    language: languageDisplayName(language, i18n.language),
  })
  showSuccess(outcome)
}
