import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { RemoveButton } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useOrganizationStore } from '#renderer/session'
import type { OrganizationInvite } from '#shared/cloud'
import { Quiet } from '../lists/details.ts'
import { OrgInviteDetails } from './org-invite-details.tsx'

export const OrgInviteDeleteButton = ({ invite }: { invite: OrganizationInvite }) => {
  const { t } = useTranslation()
  const deleteInvite = useOrganizationStore((state) => state.deleteOrganizationInvite)
  const [isOpen, setIsOpen] = useState(false)
  const [isDeleting, setIsDeleting] = useState(false)
  const close = () => setIsOpen(false)
  const confirm = async () => {
    setIsDeleting(true)
    await deleteInvite(invite.organizationId, invite.id)
    setIsDeleting(false)
    close()
  }
  return (
    <>
      <RemoveButton startIcon="delete" aria-description={invite.email} onClick={() => setIsOpen(true)}>
        {t('common:delete')}
      </RemoveButton>
      <ConfirmDialog
        open={isOpen}
        title={t('common:organization.invite.confirm')}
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
