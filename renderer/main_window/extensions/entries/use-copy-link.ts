import { useTranslation } from 'react-i18next'
import { useCopyText } from '#renderer/design-system/hooks'
import type { EntryAction } from './entry-actions.tsx'

/** The action that copies a link to an entry; none without a link. */
export const useCopyLink = (link: string | undefined): EntryAction[] => {
  const { t } = useTranslation()
  const [isCopied, copy] = useCopyText(t('common:extensions.copyLinkError'))
  if (!link) return []
  return [
    {
      id: 'link',
      icon: isCopied ? 'check' : 'link',
      label: t('common:extensions.copyLink'),
      ...(isCopied && { tooltip: t('common:extensions.linkCopied') }),
      onClick: () => void copy(link),
    },
  ]
}
