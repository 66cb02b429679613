import { useTranslation } from 'react-i18next'
import { PageWrapper } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { ActionRow, RowSheet } from '#renderer/design-system/rows'
import { getRoute } from '#renderer/navigation'
import { useCurrentUserStore, useOrganizationStore } from '#renderer/session'
import type { OrganizationMembership } from '#shared/cloud'
import { FirstSection } from '../frame/first-section.ts'

const OrgMembershipRow = ({ membership }: { membership: OrganizationMembership }) => {
  const { organization, organizationId } = membership
  return (
    <ActionRow
      startIcon={organization.isReseller ? 'globe' : 'orgCompany'}
      iconSize={24}
      title={organization.name}
      description={organization.description}
      href={getRoute(`/org/${encodeURIComponent(organizationId)}`)}
    />
  )
}

/** The organizations that somebody belongs to. */
export const OrganizationsPage = () => {
  const { t } = useTranslation()
  const memberships = useOrganizationStore((state) => state.memberships)
  const isVerified = useCurrentUserStore((state) => state.isEmailVerified)
  return (
    <ToolbarPage>
      <PageWrapper
        title={t('common:organization.title')}
        description={t('common:organization.description')}
      />
      {isVerified && (
        <FirstSection title={t('common:organization.member.me')}>
          <RowSheet>
            {memberships.map((membership) => (
              <OrgMembershipRow key={membership.id} membership={membership} />
            ))}
          </RowSheet>
        </FirstSection>
      )}
    </ToolbarPage>
  )
}
