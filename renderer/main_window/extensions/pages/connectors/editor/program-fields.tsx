import { useTranslation } from 'react-i18next'
import { StyledTextField } from '#renderer/design-system/fields'
import type { PartProps } from './address-fields.tsx'
import { SecretFields } from './secret-fields.tsx'

/** The program of this computer that a server is. */
export const ProgramFields = ({ draft, mistakes, onChange }: Omit<PartProps, 'server'>) => {
  const { t } = useTranslation()
  return (
    <>
      <StyledTextField
        fullWidth
        spellCheck={false}
        label={t('common:mcp.editor.commandLabel')}
        placeholder="npx"
        value={draft.command}
        error={mistakes.command}
        helperText={mistakes.command && t('common:mcp.editor.commandMissing')}
        onChange={({ target }) => onChange({ command: target.value })}
      />
      <StyledTextField
        fullWidth
        spellCheck={false}
        label={t('common:mcp.editor.argsLabel')}
        value={draft.args}
        helperText={t('common:mcp.editor.argsHelp')}
        onChange={({ target }) => onChange({ args: target.value })}
      />
      <SecretFields
        label={t('common:mcp.editor.envLabel')}
        addLabel={t('common:mcp.editor.newVariable')}
        help={t('common:mcp.editor.envHelp')}
        value={draft.environment}
        hasMistakes={mistakes.environment ?? false}
        onChange={(environment) => onChange({ environment })}
      />
    </>
  )
}
