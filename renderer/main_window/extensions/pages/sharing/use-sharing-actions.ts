import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { buildExtensionDeepLink, type EntryAction } from '#renderer/extensions/entries'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import { publish } from '#shared/events'
import type { McpServer, SkillSummary } from '#shared/extensions'

const COPIED_MS = 2000
const sections = { skill: 'skills', mcp: 'mcp' } as const

/** What people who may share can do with a skill or a connector. */
export const useSharingActions = (
  kind: keyof typeof sections,
  { remoteId }: SkillSummary | McpServer,
  sharePath: string,
): readonly EntryAction[] => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { canShare } = useExtensionGovernance(kind)
  const [isCopied, setIsCopied] = useState(false)
  if (!canShare) return []
  const copy = async (id: string) => {
    try {
      await navigator.clipboard.writeText(buildExtensionDeepLink(sections[kind], id))
      setIsCopied(true)
      setTimeout(() => setIsCopied(false), COPIED_MS)
    } catch (error) {
      console.error('A link could not be copied:', error)
      publish('alertError', { message: t('common:extensions.copyLinkError') })
    }
  }
  const sharing = {
    id: 'share',
    icon: 'share',
    label: t('common:extensions.share'),
    onClick: () => void navigate(sharePath),
  } as const
  if (!remoteId) return [sharing]
  return [
    sharing,
    {
      id: 'link',
      icon: isCopied ? 'check' : 'link',
      label: t(`common:extensions.${isCopied ? 'linkCopied' : 'copyLink'}`),
      onClick: () => void copy(remoteId),
    },
  ]
}
