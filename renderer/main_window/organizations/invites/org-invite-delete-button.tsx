import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { RemoveButton } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useOrganizationStore } from '#renderer/session'
import type { OrganizationInvite } from '#shared/cloud'
import { Quiet } from '../lists/details.ts'
import { OrgInviteDetails } from './org-invite-details.tsx'

export const OrgInviteDeleteButton = ({ invite }: { invite: OrganizationInvite }) => {
  const { t } = useTranslation()
  const deleteInvite = useOrganizationStore((state) => state.deleteOrganizationInvite)
  const showError = useAlertsStore((state) => state.showError)
  const [isOpen, setIsOpen] = useState(false)
  const [isDeleting, setIsDeleting] = useState(false)
  const close = () => setIsOpen(false)
  const confirm = async () => {
    setIsDeleting(true)
    const { resultType } = await deleteInvite(invite.organizationId, invite.id)
    setIsDeleting(false)
    close()
    if (resultType !== 'Ok' && resultType !== 'NotFound')
      showError(t('common:organization.member.deleteError', { value: invite.email }))
  }
  return (
    <>
      <RemoveButton startIcon="delete" aria-description={invite.email} onClick={() => setIsOpen(true)}>
        {t('common:delete')}
      </RemoveButton>
      <ConfirmDialog
        open={isOpen}
        title={t('common:organization.invite.confirm')}
        isDestructive
        confirmButtonText={t('common:organization.invite.delete')}
        disabled={isDeleting}
        onConfirm={() => void confirm()}
        onCancel={close}
        onClose={close}
      >
        <OrgInviteDetails invite={invite} />
        <Quiet>{t('common:organization.invite.confirmLong')}</Quiet>
      </ConfirmDialog>
    </>
  )
}
