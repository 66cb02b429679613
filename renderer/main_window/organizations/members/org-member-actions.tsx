import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { EasyButton } from '#renderer/design-system/buttons'
import { useOrganizationStore } from '#renderer/session'
import { hasRight, type MemberRole, type OrganizationMember } from '#shared/cloud'
import { ConfirmedRemoval } from '../lists/confirmed-removal.tsx'
import { Quiet } from '../lists/details.ts'
import { OrgMemberDetails } from './org-member-details.tsx'
import { OrgMemberEditDialog } from './org-member-edit-dialog.tsx'

interface OrgMemberActionsProps {
  /** Of whoever looks at the list. */
  myRole: MemberRole
  member: OrganizationMember
}

/** The actions for a member. */
export const OrgMemberActions = ({ myRole, member }: OrgMemberActionsProps) => {
  const { t } = useTranslation()
  const { showSuccess, showError } = useAlertsStore()
  const removeMember = useOrganizationStore((state) => state.removeMember)
  const [isEditing, setIsEditing] = useState(false)
  const { email } = member.user
  const remove = async () => {
    const { resultType } = await removeMember(member.organizationId, member.id)
    if (resultType === 'Ok') showSuccess(t('common:organization.member.delete', { value: email }))
    else showError(t('common:organization.member.deleteError', { value: email }))
  }
  return (
    <>
      {hasRight(myRole, 'canChangeMemberPermissions') && (
        <EasyButton
          $color="simple"
          startIcon="orgPermissions"
          aria-description={email}
          onClick={() => setIsEditing(true)}
        >
          {t('common:edit')}
        </EasyButton>
      )}
      {hasRight(myRole, 'canRemoveMembers') && (myRole.isAdmin || !member.isAdmin) && (
        <ConfirmedRemoval
          label={t('common:organization.canRemoveMembers.action')}
          icon="cancel2"
          about={email}
          title={t('common:organization.canRemoveMembers.confirm')}
          confirmText={t('common:organization.canRemoveMembers.titleSingle')}
          onConfirm={remove}
        >
          <OrgMemberDetails member={member} />
          <Quiet>{t('common:organization.canRemoveMembers.confirmLong')}</Quiet>
        </ConfirmedRemoval>
      )}
      {isEditing && (
        <OrgMemberEditDialog myRole={myRole} member={member} onClose={() => setIsEditing(false)} />
      )}
    </>
  )
}
