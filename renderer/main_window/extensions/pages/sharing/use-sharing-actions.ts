import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import {
  buildExtensionDeepLink,
  type EntryAction,
  entryPath,
  extensionKinds,
  useCopyLink,
} from '#renderer/extensions/entries'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import type { ExtensionKind } from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'

/** Copies a link to something that others can have, for people who may share. */
export const useLinkAction = (
  kind: ExtensionKind,
  { remoteId, sharedId = remoteId }: SkillSummary | McpServer,
): readonly EntryAction[] => {
  const { canShare } = useExtensionGovernance(kind)
  const { section } = extensionKinds[kind]
  return useCopyLink(canShare && sharedId ? buildExtensionDeepLink(section, sharedId) : undefined)
}

/** What people who may share can do with a skill or a connector. */
export const useSharingActions = (
  kind: ExtensionKind,
  item: SkillSummary | McpServer,
): readonly EntryAction[] => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { canShare } = useExtensionGovernance(kind)
  const linking = useLinkAction(kind, item)
  if (!canShare) return []
  return [
    {
      id: 'share',
      icon: 'share',
      label: t('common:extensions.share'),
      onClick: () => void navigate(entryPath(kind, 'share', item.id)),
    },
    ...linking,
  ]
}
