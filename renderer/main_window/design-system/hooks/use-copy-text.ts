import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { invokeFromRenderer } from '#renderer/messaging'
import { publish } from '#shared/events'
import { useCopiedFlash } from './use-copied-flash.ts'

/**
 * Copies texts, also while another program has the keyboard: who presses by voice often works elsewhere. True for a
 * while after each. People hear of a text that could not be copied, in the given words if there are any.
 */
export const useCopyText = (error?: string): [isCopied: boolean, copy: (text: string) => Promise<void>] => {
  const { t } = useTranslation()
  const [isCopied, flash] = useCopiedFlash()
  const copy = useCallback(
    async (text: string) => {
      try {
        await invokeFromRenderer('computer-copy-text', text)
        flash()
      } catch (cause) {
        console.error('A text could not be copied:', cause)
        publish('alertError', { message: error ?? t('common:aiHistory.copy.error') })
      }
    },
    [error, flash, t],
  )
  return [isCopied, copy]
}
