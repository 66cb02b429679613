import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Switch } from '#renderer/design-system/fields'
import { SettingsGroup, SettingsRow } from '#renderer/design-system/settings'

interface McpApprovalSwitchProps {
  requireApproval: boolean
  onToggle(requireApproval: boolean): void
}

/** Whether the person is asked before each call of a server's tools. */
export const McpApprovalSwitch = ({ requireApproval, onToggle }: McpApprovalSwitchProps) => {
  const { t } = useTranslation()
  const titleId = useId()
  return (
    <SettingsGroup>
      <SettingsRow
        title={t('common:mcp.editor.requireApprovalLabel')}
        titleId={titleId}
        description={t('common:mcp.editor.requireApprovalHelp')}
      >
        <Switch
          aria-labelledby={titleId}
          checked={requireApproval}
          onChange={({ target }) => onToggle(target.checked)}
        />
      </SettingsRow>
    </SettingsGroup>
  )
}
