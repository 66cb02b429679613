import { useTranslation } from 'react-i18next'
import { useShownRequestStore } from '#renderer/context'
import { taskLabelKey } from '#renderer/modes'
import { usePhiStore } from '#renderer/text-generation'

/** Says that a text, or the rest of one, waits to be copied; empty when there is none. */
export const useKeptText = (): string => {
  const { t } = useTranslation()
  const { mode } = useShownRequestStore((state) => state.lastSubmittedPanelMode)
  const isKept = usePhiStore((state) => state.hasSkippedTyping && state.lastGeneratedText !== '')
  const isRest = usePhiStore((state) => state.isRest)
  if (!isKept) return ''
  return isRest
    ? t('common:textGeneration.skipTyping.rest')
    : t('common:textGeneration.skipTyping.complete', { task: t(taskLabelKey(mode)) })
}
