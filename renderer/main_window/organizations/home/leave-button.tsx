import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { RemoveButton } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useOrganizationStore } from '#renderer/session'
import type { OrganizationMembership } from '#shared/cloud'
import { Quiet } from '../lists/details.ts'

/** Ends the person's own membership, whatever they may do in the organization. The page closes with it. */
export const LeaveButton = ({ membership }: { membership: OrganizationMembership }) => {
  const { t } = useTranslation()
  const showError = useAlertsStore((state) => state.showError)
  const removeMember = useOrganizationStore((state) => state.removeMember)
  const [isOpen, setIsOpen] = useState(false)
  const [isLeaving, setIsLeaving] = useState(false)
  const { id, organizationId, organization, isAdmin } = membership
  const text = (key: string) => t(`common:organization.member.leave.${key}`, { name: organization.name })
  const close = () => setIsOpen(false)
  const leave = async () => {
    setIsLeaving(true)
    const { resultType } = await removeMember(organizationId, id)
    setIsLeaving(false)
    if (resultType === 'Ok') return
    close()
    // Nothing else is refused to whoever leaves.
    showError(text(resultType === 'Invalid' ? 'lastAdmin' : 'error'))
  }
  return (
    <>
      <RemoveButton startIcon="cancel2" onClick={() => setIsOpen(true)}>
        {text('action')}
      </RemoveButton>
      <ConfirmDialog
        open={isOpen}
        title={text('title')}
        description={text('description')}
        isDestructive
        confirmButtonText={text('confirm')}
        disabled={isLeaving}
        onConfirm={() => void leave()}
        onCancel={close}
        onClose={close}
      >
        {isAdmin && <Quiet>{text('admin')}</Quiet>}
      </ConfirmDialog>
    </>
  )
}
