import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { SettingsCard } from '#renderer/design-system/cards'
import { useCurrentOrganization } from '#renderer/session'
import type { IconName } from '#shared/theme'
import { orgPath } from './org-path.ts'

interface OrgFeatureCardProps {
  icon: IconName
  title: string
  description: string
  to: string
  children: ReactNode
}

const OrgFeatureCard = ({ icon, title, description, to, children }: OrgFeatureCardProps) => (
  <SettingsCard name={icon} title={title} description={description}>
    <div>
      <EasyButton endIcon="forward" to={to}>
        {children}
      </EasyButton>
    </div>
  </SettingsCard>
)

/** The ways from an organization's first page, as far as somebody may go them. */
export const OrgFeatureCards = () => {
  const { t } = useTranslation()
  const { currentOrg, canViewMembers, canInviteMembers, canAccessOrganizationProfiles } =
    useCurrentOrganization()
  if (!currentOrg) return null
  return (
    <>
      {canViewMembers && (
        <OrgFeatureCard
          icon="orgMembers"
          title={t('common:organization.member.viewAll.title')}
          description={t('common:organization.member.viewAll.description')}
          to={orgPath(currentOrg.id, 'members')}
        >
          {t('common:organization.canViewMembers.title')}
        </OrgFeatureCard>
      )}
      {canInviteMembers && (
        <OrgFeatureCard
          icon="orgInvite"
          title={t('common:organization.canInviteMembers.title')}
          description={t('common:organization.canInviteMembers.description')}
          to={orgPath(currentOrg.id, 'members/invites')}
        >
          {t('common:organization.invite.view')}
        </OrgFeatureCard>
      )}
      {canAccessOrganizationProfiles && (
        <OrgFeatureCard
          icon="purchaseOrder"
          title={t('common:organization.profiles.title')}
          description={t('common:organization.profiles.description')}
          to={orgPath(currentOrg.id, 'profiles')}
        >
          {t('common:organization.profiles.title')}
        </OrgFeatureCard>
      )}
      <OrgFeatureCard
        icon="settings"
        title={t('common:settings.title')}
        description={t('common:organization.settings.description')}
        to={orgPath(currentOrg.id, 'settings')}
      >
        {t('common:settings.title')}
      </OrgFeatureCard>
    </>
  )
}
