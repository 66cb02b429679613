import { useTranslation } from 'react-i18next'
import { useCopiedFlash } from '#renderer/design-system/hooks'
import { publish } from '#shared/events'
import type { EntryAction } from './entry-actions.tsx'

/** The action that copies a link to an entry; none without a link. */
export const useCopyLink = (link: string | undefined): EntryAction[] => {
  const { t } = useTranslation()
  const [isCopied, flash] = useCopiedFlash()
  if (!link) return []
  const copy = async () => {
    try {
      await navigator.clipboard.writeText(link)
      flash()
    } catch (error) {
      console.error('A link could not be copied:', error)
      publish('alertError', { message: t('common:extensions.copyLinkError') })
    }
  }
  return [
    {
      id: 'link',
      icon: isCopied ? 'check' : 'link',
      label: t('common:extensions.copyLink'),
      ...(isCopied && { tooltip: t('common:extensions.linkCopied') }),
      onClick: () => void copy(),
    },
  ]
}
