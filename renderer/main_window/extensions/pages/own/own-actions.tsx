import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { type EntryAction, EntryActions, entryPath } from '#renderer/extensions/entries'
import type { ExtensionKind } from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'
import { useSharingActions } from '../sharing/use-sharing-actions.ts'
import { tellFailure } from '../tell-failure.ts'
import { removeOwn } from './kinds.ts'

interface OwnActionsProps {
  kind: ExtensionKind
  item: SkillSummary | McpServer
  /** Further actions of its kind. */
  more?: readonly EntryAction[]
  onDeleted?(): void
}

/** The actions for a skill or a connector of the person. */
export const OwnActions = ({ kind, item, more = [], onDeleted }: OwnActionsProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const sharing = useSharingActions(kind, item)
  return (
    <EntryActions
      actions={[
        {
          id: 'edit',
          icon: 'edit',
          label: t('common:edit'),
          onClick: () => void navigate(entryPath(kind, 'edit', item.id)),
        },
        ...sharing,
        ...more,
      ]}
      onDelete={() => void removeOwn(kind, item).then(onDeleted).catch(tellFailure)}
    />
  )
}
