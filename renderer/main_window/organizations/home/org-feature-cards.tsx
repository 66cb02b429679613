import { useTranslation } from 'react-i18next'
import { ActionRow, RowSheet } from '#renderer/design-system/rows'
import { getRoute } from '#renderer/navigation'
import { useCurrentOrganization } from '#renderer/session'
import { useOrgPath } from './use-org-path.ts'

/** The ways from an organization's first page, as far as somebody may go them. */
export const OrgFeatureCards = () => {
  const { t } = useTranslation()
  const orgPath = useOrgPath()
  const { currentOrg, canViewMembers, canInviteMembers, canAccessOrganizationProfiles } =
    useCurrentOrganization()
  if (!currentOrg) return null
  const ways = [
    {
      isOpen: canViewMembers,
      startIcon: 'orgMembers',
      title: t('common:organization.canViewMembers.title'),
      description: t('common:organization.member.viewAll.description'),
      page: 'members',
    },
    {
      isOpen: canInviteMembers,
      startIcon: 'orgInvite',
      title: t('common:organization.invite.view'),
      description: t('common:organization.invite.description'),
      page: 'members/invites',
    },
    {
      isOpen: canAccessOrganizationProfiles,
      startIcon: 'purchaseOrder',
      title: t('common:organization.profiles.title'),
      description: t('common:organization.profiles.description'),
      page: 'profiles',
    },
    {
      isOpen: true,
      startIcon: 'settings',
      title: t('common:settings.title'),
      description: t('common:organization.settings.description'),
      page: 'settings',
    },
  ] as const
  return (
    <RowSheet>
      {ways
        .filter(({ isOpen }) => isOpen)
        .map(({ startIcon, title, description, page }) => (
          <ActionRow
            key={page}
            startIcon={startIcon}
            iconSize={24}
            title={title}
            description={description}
            href={getRoute(orgPath(page))}
          />
        ))}
    </RowSheet>
  )
}
