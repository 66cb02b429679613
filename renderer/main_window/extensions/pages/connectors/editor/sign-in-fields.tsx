import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { CopyButton } from '#renderer/design-system/actions'
import { EasyButton } from '#renderer/design-system/buttons'
import { FieldName, StyledTextField } from '#renderer/design-system/fields'
import { useDisclosure } from '#renderer/design-system/hooks'
import { Select } from '#renderer/design-system/kit'
import { pageValues } from '#renderer/messaging'
import { getAppCallbackRedirectUri } from '#shared/config'
import { getMcpOauthRedirectUri } from '#shared/extensions'
import { Two } from '../../field-parts.tsx'
import type { PartProps } from './address-fields.tsx'
import { SecretField } from './secret-fields.tsx'

const Fields = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
  margin-top: 0.5rem;
`

const Help = styled.p`
  margin: 0 0 0.5rem;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
  text-wrap: pretty;
`

const Address = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.75rem;

  code {
    min-width: 0;
    font-size: 0.8125rem;
    overflow-wrap: anywhere;
  }
`

/** Begins at the edge of the fields. */
const MoreButton = styled(EasyButton).attrs({ $color: 'text' })`
  margin-inline-start: -0.875rem;
`

const addresses = [
  ['oauthDiscoveryUrl', 'oauthDiscoveryLabelShort'],
  ['oauthAuthorizationUrl', 'oauthAuthUrlLabel'],
  ['oauthTokenUrl', 'oauthTokenUrlLabel'],
] as const

/** How people sign in to a server with their browser. Most servers tell all of this themselves. */
export const SignInFields = ({ server, draft, mistakes, onChange }: PartProps) => {
  const { t } = useTranslation()
  // Those that there are must be seen: they take the place of what the server tells.
  const { isOpen, id, toggle, caret } = useDisclosure(addresses.some(([field]) => draft[field] !== ''))
  const { oauthClientId, oauthRedirectType, oauthLocalhostPort } = draft
  const redirectUri = getMcpOauthRedirectUri(
    oauthRedirectType,
    oauthLocalhostPort,
    getAppCallbackRedirectUri(pageValues().config),
  )
  return (
    <>
      <Two>
        <StyledTextField
          fullWidth
          label={t('common:mcp.editor.oauthClientIdLabel')}
          helperText={t('common:mcp.editor.oauthClientIdHelp')}
          value={oauthClientId}
          onChange={({ target }) => onChange({ oauthClientId: target.value })}
        />
        <StyledTextField
          fullWidth
          label={t('common:mcp.editor.oauthScopesLabel')}
          helperText={t('common:mcp.editor.oauthScopesHelp')}
          value={draft.oauthScopes}
          onChange={({ target }) => onChange({ oauthScopes: target.value })}
        />
      </Two>
      {oauthClientId.trim() && (
        <SecretField
          label={t('common:mcp.editor.oauthClientSecretLabel')}
          isStored={server?.hasOauthClientSecret ?? false}
          value={draft.oauthClientSecret}
          onChange={({ target }) => onChange({ oauthClientSecret: target.value })}
        />
      )}
      <div>
        <FieldName as="div" id="redirect-uri">
          {t('common:mcp.editor.redirectLabel')}
        </FieldName>
        <Help>{t('common:mcp.editor.redirectHelp')}</Help>
        <Address>
          <Select
            aria-labelledby="redirect-uri"
            options={(['appCallback', 'localhost'] as const).map((value) => ({
              value,
              label: t(`common:mcp.editor.redirectType.${value}`),
            }))}
            value={oauthRedirectType}
            onChange={(type) => onChange({ oauthRedirectType: type })}
          />
          <code>{redirectUri}</code>
          <CopyButton text={redirectUri} />
        </Address>
      </div>
      {oauthRedirectType === 'localhost' && (
        <StyledTextField
          inputMode="numeric"
          label={t('common:mcp.editor.redirectPortLabel')}
          value={oauthLocalhostPort || ''}
          error={mistakes.oauthLocalhostPort}
          helperText={mistakes.oauthLocalhostPort && t('common:mcp.editor.portWrong')}
          onChange={({ target }) => onChange({ oauthLocalhostPort: Number(target.value.replace(/\D/g, '')) })}
        />
      )}
      <div>
        <MoreButton endIcon={caret} {...toggle}>
          {t('common:mcp.editor.oauthMore')}
        </MoreButton>
        {(isOpen || addresses.some(([field]) => mistakes[field])) && (
          <Fields id={id}>
            {addresses.map(([field, label]) => (
              <StyledTextField
                key={field}
                fullWidth
                type="url"
                label={t(`common:mcp.editor.${label}`)}
                value={draft[field]}
                error={mistakes[field]}
                helperText={mistakes[field] && t('common:mcp.editor.addressWrong')}
                onChange={({ target }) => onChange({ [field]: target.value })}
              />
            ))}
          </Fields>
        )}
      </div>
    </>
  )
}
