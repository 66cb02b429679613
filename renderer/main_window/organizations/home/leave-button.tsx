import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useOrganizationStore } from '#renderer/session'
import type { OrganizationMembership } from '#shared/cloud'
import { ConfirmedRemoval } from '../lists/confirmed-removal.tsx'
import { Quiet } from '../lists/details.ts'

/** Ends the person's own membership, whatever they may do in the organization. The page closes with it. */
export const LeaveButton = ({ membership }: { membership: OrganizationMembership }) => {
  const { t } = useTranslation()
  const showError = useAlertsStore((state) => state.showError)
  const removeMember = useOrganizationStore((state) => state.removeMember)
  const { id, organizationId, organization, isAdmin } = membership
  const text = (key: string) => t(`common:organization.member.leave.${key}`, { name: organization.name })
  const leave = async () => {
    const { resultType } = await removeMember(organizationId, id)
    // Nothing else is refused to whoever leaves.
    if (resultType !== 'Ok') showError(text(resultType === 'Invalid' ? 'lastAdmin' : 'error'))
  }
  return (
    <ConfirmedRemoval
      label={text('action')}
      icon="cancel2"
      title={text('title')}
      description={text('description')}
      confirmText={text('confirm')}
      onConfirm={leave}
    >
      {isAdmin && <Quiet>{text('admin')}</Quiet>}
    </ConfirmedRemoval>
  )
}
