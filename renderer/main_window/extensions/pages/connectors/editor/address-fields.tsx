import { useTranslation } from 'react-i18next'
import { StyledTextField } from '#renderer/design-system/fields'
import type { McpServer } from '#shared/extensions'
import { Choice, Two } from '../../field-parts.tsx'
import { type ConnectorDraft, headersOf, type Mistakes } from './draft.ts'
import { SecretField, SecretFields } from './secret-fields.tsx'
import { SignInFields } from './sign-in-fields.tsx'

export interface PartProps {
  server: McpServer | undefined
  draft: ConnectorDraft
  /** Fields that are marked as wrong. */
  mistakes: Partial<Mistakes>
  onChange(change: Partial<ConnectorDraft>): void
}

/** Where a server is that isn't a program of this computer, and how it lets the person in. */
export const AddressFields = (props: PartProps) => {
  const { server, draft, mistakes, onChange } = props
  const { t } = useTranslation()
  const isByHeaders = draft.authType === 'headers'
  const headers = headersOf(draft)
  return (
    <>
      <StyledTextField
        fullWidth
        type="url"
        label={t('common:mcp.editor.urlLabel')}
        placeholder="https://"
        value={draft.url}
        error={mistakes.url}
        helperText={mistakes.url && t('common:mcp.editor.addressWrong')}
        onChange={({ target }) => onChange({ url: target.value })}
      />
      <Choice
        label={t('common:mcp.editor.authLabel')}
        options={(['none', 'apiKey', 'oauth', 'headers'] as const).map((value) => ({
          value,
          label: t(`common:mcp.auth.${value}`),
        }))}
        value={draft.authType}
        onChange={(authType) => onChange({ authType })}
      />
      {draft.authType === 'apiKey' && (
        <>
          <SecretField
            label={t('common:mcp.editor.apiKeyLabel')}
            isStored={server?.hasApiKey ?? false}
            value={draft.apiKey}
            error={mistakes.apiKey}
            onChange={({ target }) => onChange({ apiKey: target.value })}
          />
          <Two>
            <StyledTextField
              fullWidth
              label={t('common:mcp.editor.apiKeyHeaderLabel')}
              value={draft.apiKeyHeaderName}
              onChange={({ target }) => onChange({ apiKeyHeaderName: target.value })}
            />
            <StyledTextField
              fullWidth
              label={t('common:mcp.editor.apiKeyPrefixLabel')}
              value={draft.apiKeyPrefix}
              onChange={({ target }) => onChange({ apiKeyPrefix: target.value })}
            />
          </Two>
        </>
      )}
      {draft.authType === 'oauth' && <SignInFields {...props} />}
      {(isByHeaders || headers.fields.length > 0) && (
        <SecretFields
          label={t('common:mcp.auth.headers')}
          {...(isByHeaders && {
            addLabel: t('common:mcp.editor.newHeader'),
            help: t('common:mcp.editor.headersHelp'),
          })}
          value={headers}
          hasMistakes={mistakes.headers ?? false}
          onChange={({ fields, added }) => {
            const others = draft.headers.fields.filter((field) => !headers.fields.includes(field))
            onChange({ headers: { fields: [...others, ...fields], added } })
          }}
        />
      )}
    </>
  )
}
