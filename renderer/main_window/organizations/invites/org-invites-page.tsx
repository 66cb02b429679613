import { useTranslation } from 'react-i18next'
import { Note } from '#renderer/design-system/notices'
import { useCurrentOrganization } from '#renderer/session'
import { OrgAccessDenied } from '../frame/org-access-denied.tsx'
import { OrgPage } from '../frame/org-page.tsx'
import { PeopleList } from '../lists/people-list.tsx'
import { PersonRow } from '../lists/person-row.tsx'
import { useOrganizationInvites } from '../lists/use-organization-list.ts'
import { OrgInviteButton } from './org-invite-button.tsx'
import { OrgInviteDeleteButton } from './org-invite-delete-button.tsx'
import { OrgInviteDetails } from './org-invite-details.tsx'
import { OrgNoInvites } from './org-no-invites.tsx'

const OrgScimNotice = () => {
  const { t } = useTranslation()
  return (
    <Note icon="orgCompany" title={t('common:organization.invite.scimManaged.title')}>
      {t('common:organization.invite.scimManaged.description')}
    </Note>
  )
}

const OrgInviteList = ({ organizationId }: { organizationId: string }) => {
  const { t } = useTranslation()
  const list = useOrganizationInvites(organizationId)
  return (
    <PeopleList
      list={list}
      failure={t('common:organization.invite.error')}
      empty={<OrgNoInvites isSearch={list.searchQuery !== ''} />}
    >
      {(invite) => (
        <PersonRow
          key={invite.id}
          icon="orgInvite"
          email={invite.email}
          actions={<OrgInviteDeleteButton invite={invite} />}
        >
          <OrgInviteDetails invite={invite} hideEmail />
        </PersonRow>
      )}
    </PeopleList>
  )
}

/** Who is invited to an organization and hasn't come yet. */
export const OrgInvitesPage = () => {
  const { t } = useTranslation()
  const { currentOrg, canInviteMembers, isScimManaged } = useCurrentOrganization()
  return (
    <OrgPage
      title={t('common:organization.invite.titlePlural')}
      description={t('common:organization.invite.description')}
      headerContent={<OrgInviteButton />}
    >
      {isScimManaged && canInviteMembers && <OrgScimNotice />}
      {currentOrg && canInviteMembers ? (
        <OrgInviteList key={currentOrg.id} organizationId={currentOrg.id} />
      ) : (
        <OrgAccessDenied />
      )}
    </OrgPage>
  )
}
