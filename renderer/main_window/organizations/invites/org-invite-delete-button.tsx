import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useOrganizationStore } from '#renderer/session'
import type { OrganizationInvite } from '#shared/cloud'
import { ConfirmedRemoval } from '../lists/confirmed-removal.tsx'
import { Quiet } from '../lists/details.ts'
import { OrgInviteDetails } from './org-invite-details.tsx'

export const OrgInviteDeleteButton = ({ invite }: { invite: OrganizationInvite }) => {
  const { t } = useTranslation()
  const deleteInvite = useOrganizationStore((state) => state.deleteOrganizationInvite)
  const showError = useAlertsStore((state) => state.showError)
  const remove = async () => {
    const { resultType } = await deleteInvite(invite.organizationId, invite.id)
    if (resultType !== 'Ok' && resultType !== 'NotFound')
      showError(t('common:organization.member.deleteError', { value: invite.email }))
  }
  return (
    <ConfirmedRemoval
      label={t('common:delete')}
      icon="delete"
      about={invite.email}
      title={t('common:organization.invite.confirm')}
      confirmText={t('common:organization.invite.delete')}
      onConfirm={remove}
    >
      <OrgInviteDetails invite={invite} />
      <Quiet>{t('common:organization.invite.confirmLong')}</Quiet>
    </ConfirmedRemoval>
  )
}
