import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useOrganizationStore } from '#renderer/session'
import { extractRoleProperties, type MemberRole, type OrganizationMember } from '#shared/cloud'
import { OrgRoleSwitches } from '../roles/org-role-switches.tsx'
import { OrgMemberDetails } from './org-member-details.tsx'

interface OrgMemberEditDialogProps {
  myRole: MemberRole
  member: OrganizationMember
  onClose(): void
}

/**
 * Changes what a member may do. Mounted while it is open, so that each time it begins with what holds. When that can't
 * be saved it stays open, for another try.
 */
export const OrgMemberEditDialog = ({ myRole, member, onClose }: OrgMemberEditDialogProps) => {
  const { t } = useTranslation()
  const { showSuccess, showError } = useAlertsStore()
  const updateMemberRole = useOrganizationStore((state) => state.updateMemberRole)
  const [role, setRole] = useState(() => extractRoleProperties(member))
  const [isSaving, setIsSaving] = useState(false)
  const value = member.user.email
  const save = async () => {
    setIsSaving(true)
    const { resultType } = await updateMemberRole(member.organizationId, member.id, role)
    setIsSaving(false)
    if (resultType !== 'Ok') return showError(t('common:organization.member.error', { value }))
    showSuccess(t('common:organization.member.updated', { value }))
    onClose()
  }
  return (
    <ConfirmDialog
      open
      fullWidth
      maxWidth="md"
      title={t('common:organization.member.edit')}
      confirmButtonText={t('common:save')}
      disabled={isSaving}
      onConfirm={() => void save()}
      onCancel={onClose}
      onClose={onClose}
    >
      <OrgMemberDetails member={{ ...member, ...role }} />
      <OrgRoleSwitches myRole={myRole} role={role} onChange={setRole} />
    </ConfirmDialog>
  )
}
