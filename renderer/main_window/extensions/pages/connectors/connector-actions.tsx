import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { EntryActions } from '#renderer/extensions/entries'
import { useMcpStore } from '#renderer/extensions/stores'
import type { McpServer } from '#shared/extensions'
import { useSharingActions } from '../sharing/use-sharing-actions.ts'
import { tellFailure } from '../tell-failure.ts'
import { connectorEditorPath, shareConnectorPath } from './paths.ts'

interface McpServerRowActionsProps {
  server: McpServer
  onDeleted?(): void
}

/** What can be done with one server. */
export const McpServerRowActions = ({ server, onDeleted }: McpServerRowActionsProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { id } = server
  const sharing = useSharingActions('mcp', server, shareConnectorPath(id))
  const remove = async () => {
    await useMcpStore.getState().deleteServer(id)
    onDeleted?.()
  }
  return (
    <EntryActions
      actions={[
        {
          id: 'edit',
          icon: 'edit',
          label: t('common:edit'),
          onClick: () => void navigate(connectorEditorPath(id)),
        },
        ...sharing,
      ]}
      onDelete={() => void remove().catch(tellFailure)}
    />
  )
}
