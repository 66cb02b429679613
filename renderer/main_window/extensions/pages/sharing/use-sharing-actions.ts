import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { buildExtensionDeepLink, type EntryAction, useCopyLink } from '#renderer/extensions/entries'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import type { McpServer, SkillSummary } from '#shared/extensions'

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
  const copying = useCopyLink(remoteId && buildExtensionDeepLink(sections[kind], remoteId))
  if (!canShare) return []
  return [
    {
      id: 'share',
      icon: 'share',
      label: t('common:extensions.share'),
      onClick: () => void navigate(sharePath),
    },
    ...copying,
  ]
}
