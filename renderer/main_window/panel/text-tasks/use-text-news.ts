import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { sendFromRenderer } from '#renderer/messaging'
import { usePhiStore } from '#renderer/text-generation'
import { useKeptText } from './use-kept-text.ts'

/**
 * Has the system tell people in any program that their text failed, or waits in the panel for a place: screen readers
 * leave out what changes in a window without the keyboard.
 */
export const useTextNews = (): void => {
  const { t } = useTranslation()
  const error = usePhiStore((state) => state.error)
  const kept = useKeptText()
  const isKept = kept !== ''
  const tell = useEffectEvent(() => {
    const title = error ? t('common:textGeneration.failed') : kept
    sendFromRenderer('shell-notify', { title, text: error ?? '' })
  })
  // In another language it would be no news.
  useEffect(() => {
    if (error || isKept) tell()
  }, [error, isKept])
}
