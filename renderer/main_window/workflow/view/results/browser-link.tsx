import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { TinyButton } from '#renderer/design-system/tiny'
import { invokeFromRenderer } from '#renderer/messaging'

interface BrowserSessionLinkProps {
  /** The page to see first. */
  url?: string
  /** All pages that belong together. */
  urls?: readonly string[]
  label?: string
  variant?: 'link' | 'text'
}

/** Opens pages in the browser in which the assistant used them. */
export const BrowserSessionLink = ({ url, urls = [], label, variant = 'text' }: BrowserSessionLinkProps) => {
  const { t } = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const open = async () => {
    setIsBusy(true)
    try {
      await invokeFromRenderer('browser-open', { ...(url && { url }), ...(urls.length > 0 && { urls }) })
    } catch (error) {
      console.error("The assistant's browser could not be opened", error)
      useAlertsStore.getState().showError(t('common:smartTasks.aiWorkflows.browser.openError'))
    }
    setIsBusy(false)
  }
  return (
    <TinyButton
      icon={variant === 'link' ? 'externalLink' : 'globe'}
      iconSize={12}
      variant="underline_text"
      title={label ?? t('common:smartTasks.aiWorkflows.browser.view')}
      tooltip={url}
      // Disabled it would lose the keyboard.
      aria-disabled={isBusy || undefined}
      onClick={() => isBusy || void open()}
    />
  )
}
