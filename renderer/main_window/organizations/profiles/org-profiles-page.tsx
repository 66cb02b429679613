import { useTranslation } from 'react-i18next'
import { useProfilesStore } from '#renderer/controls'
import { ProfileListEntry } from '#renderer/controls/profile-list'
import { Button } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { RowSheet } from '#renderer/design-system/rows'
import { useCurrentOrganization, useCurrentUserStore } from '#renderer/session'
import { DefaultVoiceLocale } from '#shared/localization'
import { OrgAccessDenied } from '../frame/org-access-denied.tsx'
import { OrgPage } from '../frame/org-page.tsx'
import { useOrgPath } from '../home/use-org-path.ts'

/** The app controls that an organization has for everybody, in the person's own language. */
export const OrgProfilesPage = () => {
  const { t } = useTranslation()
  const orgPath = useOrgPath()
  const { currentOrg, canAccessOrganizationProfiles, canEditOrganizationProfiles } = useCurrentOrganization()
  const locale = useCurrentUserStore((state) => state.userLocalePreferences?.defaultVoiceLocale)
  useProfilesStore((state) => state.allProfiles)
  if (!currentOrg) return null
  const profiles = useProfilesStore
    .getState()
    .filterProfiles('', 'generic', locale ?? DefaultVoiceLocale)
    .filter(({ organizationId }) => organizationId === currentOrg.id)
  return (
    <OrgPage
      title={t('common:organization.profiles.title')}
      description={t('common:organization.profiles.description')}
      headerContent={
        canEditOrganizationProfiles && (
          <Button startIcon="plus" to={orgPath('profiles/new')}>
            {t('common:profile.create')}
          </Button>
        )
      }
    >
      {!canAccessOrganizationProfiles && <OrgAccessDenied />}
      {canAccessOrganizationProfiles && profiles.length === 0 && (
        <EmptyState as="p" icon="purchaseOrder" iconSize={72} title={t('common:profileOptions.notFound')} />
      )}
      {canAccessOrganizationProfiles && profiles.length > 0 && (
        <RowSheet>
          {profiles.map((profile) => (
            <ProfileListEntry key={profile.id} profile={profile} title={profile.name} />
          ))}
        </RowSheet>
      )}
    </OrgPage>
  )
}
