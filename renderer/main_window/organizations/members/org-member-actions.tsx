import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { EasyButton, RemoveButton } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useOrganizationStore } from '#renderer/session'
import { hasRight, type MemberRole, type OrganizationMember } from '#shared/cloud'
import { Quiet } from '../lists/details.ts'
import { OrgMemberDetails } from './org-member-details.tsx'
import { OrgMemberEditDialog } from './org-member-edit-dialog.tsx'

interface OrgMemberActionsProps {
  /** Of whoever looks at the list. */
  myRole: MemberRole
  member: OrganizationMember
}

/** What can be done with a member. */
export const OrgMemberActions = ({ myRole, member }: OrgMemberActionsProps) => {
  const { t } = useTranslation()
  const { showSuccess, showError } = useAlertsStore()
  const removeMember = useOrganizationStore((state) => state.removeMember)
  const [opened, setOpened] = useState<'edit' | 'remove' | null>(null)
  const [isRemoving, setIsRemoving] = useState(false)
  const { email } = member.user
  const close = () => setOpened(null)
  const remove = async () => {
    setIsRemoving(true)
    const { resultType } = await removeMember(member.organizationId, member.id)
    setIsRemoving(false)
    close()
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
          onClick={() => setOpened('edit')}
        >
          {t('common:edit')}
        </EasyButton>
      )}
      {hasRight(myRole, 'canRemoveMembers') && (myRole.isAdmin || !member.isAdmin) && (
        <RemoveButton startIcon="cancel2" aria-description={email} onClick={() => setOpened('remove')}>
          {t('common:organization.canRemoveMembers.action')}
        </RemoveButton>
      )}
      {opened === 'edit' && <OrgMemberEditDialog myRole={myRole} member={member} onClose={close} />}
      <ConfirmDialog
        open={opened === 'remove'}
        title={t('common:organization.canRemoveMembers.confirm')}
        isDestructive
        confirmButtonText={t('common:organization.canRemoveMembers.titleSingle')}
        disabled={isRemoving}
        onConfirm={() => void remove()}
        onCancel={close}
        onClose={close}
      >
        <OrgMemberDetails member={member} />
        <Quiet>{t('common:organization.canRemoveMembers.confirmLong')}</Quiet>
      </ConfirmDialog>
    </>
  )
}
