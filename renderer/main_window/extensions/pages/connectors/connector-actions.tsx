import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { EntryActions } from '#renderer/extensions/entries'
import { useMcpStore } from '#renderer/extensions/stores'
import { tellFailure } from '../tell-failure.ts'
import { connectorEditorPath } from './paths.ts'

interface McpServerRowActionsProps {
  id: string
  onDeleted?(): void
}

/** What can be done with one server. */
export const McpServerRowActions = ({ id, onDeleted }: McpServerRowActionsProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const remove = async () => {
    await useMcpStore.getState().deleteServer(id)
    onDeleted?.()
  }
  return (
    <EntryActions
      actions={[
        { icon: 'edit', label: t('common:edit'), onClick: () => void navigate(connectorEditorPath(id)) },
      ]}
      onDelete={() => void remove().catch(tellFailure)}
    />
  )
}
