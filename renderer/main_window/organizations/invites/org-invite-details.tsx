import { useTranslation } from 'react-i18next'
import { useRelativeTime } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { LabelMedium } from '#renderer/design-system/type'
import type { OrganizationInvite } from '#shared/cloud'
import { Detail, Details, Quiet } from '../lists/details.ts'
import { OrgRoleChips } from '../roles/org-role-chips.tsx'

interface OrgInviteDetailsProps {
  invite: OrganizationInvite
  /** It stands beside them already. */
  hideEmail?: boolean
}

/** What an invitation allows, and how long it is good. */
export const OrgInviteDetails = ({ invite, hideEmail = false }: OrgInviteDetailsProps) => {
  const { t } = useTranslation()
  const tellTime = useRelativeTime()
  return (
    <Details>
      {!hideEmail && (
        <Detail>
          <Icon name="mail" size={1.375} />
          <LabelMedium>{invite.email}</LabelMedium>
        </Detail>
      )}
      <OrgRoleChips role={invite} />
      <Detail>
        <Icon name="orgInviteExpired" size={1} />
        <Quiet as="span">
          {t('common:organization.invite.expiration')}
          {tellTime(invite.expirationDate)}
        </Quiet>
      </Detail>
    </Details>
  )
}
