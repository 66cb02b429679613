import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import type { MemberRole } from '#shared/cloud'
import { borderRadius } from '#shared/theme'
import { shownRights } from './shown-rights.ts'

const Chips = styled.ul`
  display: flex;
  flex-wrap: wrap;
  gap: 0.25rem 0.375rem;
  margin: 0;
  padding: 0;
  list-style: none;
`

const Chip = styled.li`
  padding: 0.125rem 0.5rem;
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.tag.background};
  color: ${({ theme }) => theme.tag.text};
  font-size: 0.75rem;
  line-height: 1.5;
`

/** What somebody may do. An admin may do everything, which needs no list. */
export const OrgRoleChips = ({ role }: { role: MemberRole }) => {
  const { t } = useTranslation()
  const granted = role.isAdmin ? (['isAdmin'] as const) : shownRights.filter((right) => role[right])
  if (granted.length === 0) return null
  return (
    <Chips>
      {granted.map((right) => (
        <Chip key={right}>{t(`common:organization.${right}.title`)}</Chip>
      ))}
    </Chips>
  )
}
