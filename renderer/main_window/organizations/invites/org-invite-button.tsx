import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '#renderer/design-system/buttons'
import { useCurrentOrganization } from '#renderer/session'
import { OrgInviteDialog } from './org-invite-dialog.tsx'

/** For whoever may invite others to the current organization. */
export const OrgInviteButton = () => {
  const { t } = useTranslation()
  const { membership, canInviteMembers, isScimManaged } = useCurrentOrganization()
  const [isOpen, setIsOpen] = useState(false)
  if (!membership || !canInviteMembers || isScimManaged) return null
  return (
    <>
      <Button startIcon="plus" iconSize={1.125} onClick={() => setIsOpen(true)}>
        {t('common:organization.invite.edit')}
      </Button>
      <OrgInviteDialog open={isOpen} onClose={() => setIsOpen(false)} myRole={membership} />
    </>
  )
}
