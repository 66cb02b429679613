import { Icon } from '#renderer/design-system/icons'
import { LabelMedium } from '#renderer/design-system/type'
import type { OrganizationMember } from '#shared/cloud'
import { Detail, Details, Quiet } from '../lists/details.ts'
import { OrgRoleChips } from '../roles/org-role-chips.tsx'

/** A member by name, if they told the whole of it, with what they may do. */
export const OrgMemberDetails = ({ member }: { member: OrganizationMember }) => {
  const { email, firstName, lastName } = member.user
  const name = firstName && lastName ? `${firstName} ${lastName}` : null
  return (
    <Details>
      <Detail>
        <Icon name="user" size={1.375} />
        <LabelMedium>{name ?? email}</LabelMedium>
        {name && <Quiet as="span">{email}</Quiet>}
      </Detail>
      <OrgRoleChips role={member} />
    </Details>
  )
}
