import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { useShownRequestStore } from '#renderer/context'
import { sendFromRenderer } from '#renderer/messaging'
import { taskLabelKey } from '#renderer/modes'
import { usePhiStore } from '#renderer/text-generation'

/**
 * Has the system tell people in any program that their text failed, or waits in the panel for a place: screen readers
 * leave out what changes in a window without the keyboard.
 */
export const useTextNews = (): void => {
  const { t } = useTranslation()
  const { mode } = useShownRequestStore((state) => state.lastSubmittedPanelMode)
  const error = usePhiStore((state) => state.error)
  const isKept = usePhiStore((state) => state.hasSkippedTyping && state.lastGeneratedText !== '')
  const tell = useEffectEvent(() => {
    const kept = t('common:textGeneration.skipTyping.complete', { task: t(taskLabelKey(mode)) })
    const title = error ? t('common:textGeneration.failed') : kept
    sendFromRenderer('shell-notify', { title, text: error ?? '' })
  })
  // In another language it would be no news.
  useEffect(() => {
    if (error || isKept) tell()
  }, [error, isKept])
}
