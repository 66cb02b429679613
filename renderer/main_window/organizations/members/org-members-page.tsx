import { useTranslation } from 'react-i18next'
import { useCurrentOrganization } from '#renderer/session'
import type { OrganizationMembership } from '#shared/cloud'
import { OrgAccessDenied } from '../frame/org-access-denied.tsx'
import { OrgPage } from '../frame/org-page.tsx'
import { OrgInviteButton } from '../invites/org-invite-button.tsx'
import { OrgNoInvites } from '../invites/org-no-invites.tsx'
import { PeopleList } from '../lists/people-list.tsx'
import { PersonRow } from '../lists/person-row.tsx'
import { useOrganizationMembers } from '../lists/use-organization-list.ts'
import { OrgRoleChips } from '../roles/org-role-chips.tsx'
import { OrgMemberActions } from './org-member-actions.tsx'

const OrgMemberList = ({ membership }: { membership: OrganizationMembership }) => {
  const { t } = useTranslation()
  const list = useOrganizationMembers(membership.organizationId)
  return (
    <PeopleList
      list={list}
      failure={t('common:organization.member.loadError')}
      empty={<OrgNoInvites isSearch />}
    >
      {(member) => (
        <PersonRow
          key={member.id}
          icon={member.isAdmin ? 'orgAdmin' : 'user'}
          email={member.user.email}
          actions={<OrgMemberActions myRole={membership} member={member} />}
        >
          <OrgRoleChips role={member} />
        </PersonRow>
      )}
    </PeopleList>
  )
}

/** Who belongs to an organization, and what each of them may do. */
export const OrgMembersPage = () => {
  const { t } = useTranslation()
  const { membership, canViewMembers } = useCurrentOrganization()
  return (
    <OrgPage title={t('common:organization.member.titlePlural')} headerContent={<OrgInviteButton />}>
      {membership && canViewMembers ? (
        <OrgMemberList key={membership.organizationId} membership={membership} />
      ) : (
        <OrgAccessDenied />
      )}
    </OrgPage>
  )
}
