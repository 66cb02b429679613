import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Switch } from '#renderer/design-system/fields'
import { Section } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import type { Organization } from '#shared/cloud'
import { Detail, Quiet } from '../lists/details.ts'

const Locked = styled(Detail)`
  flex-wrap: nowrap;
  padding: 0.625rem 0.75rem;

  & > svg {
    flex-shrink: 0;
  }
`

interface ManagedSettingProps {
  title: string
  description: string
  isOn: boolean
}

const ManagedSetting = ({ isOn, ...texts }: ManagedSettingProps) => {
  const { t } = useTranslation()
  return (
    <SettingsRow {...texts}>
      <Detail>
        <strong>{t(isOn ? 'common:on' : 'common:off')}</strong>
        <Switch disabled checked={isOn} readOnly aria-hidden />
      </Detail>
    </SettingsRow>
  )
}

/** What only Norvanta sets for an organization. */
export const OrgServiceManagedSettings = ({ organization }: { organization: Organization }) => {
  const { t } = useTranslation()
  const text = (key: string) => t(`common:organization.settings.managed.${key}`)
  const isMailAllowed = organization.disableNorvantaEmails !== true
  return (
    <Section title={text('title')} description={text('description')}>
      <SettingsGroup>
        <ManagedSetting
          title={text('email.title')}
          description={text(isMailAllowed ? 'email.allowedDescription' : 'email.blockedDescription')}
          isOn={isMailAllowed}
        />
        {organization.isScimEnabled && (
          <ManagedSetting title={text('scim.title')} description={text('scim.description')} isOn />
        )}
        <Locked>
          <Icon name="settings" size={1} />
          <Quiet as="span">{text('lockedNote')}</Quiet>
        </Locked>
      </SettingsGroup>
    </Section>
  )
}
