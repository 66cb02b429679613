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

const Chip = styled.li<{ $isGranted: boolean }>`
  padding: 0.125rem 0.5rem;
  border-radius: ${borderRadius.pill};
  background: ${({ theme, $isGranted }) => ($isGranted ? theme.tag.background : 'none')};
  color: ${({ theme, $isGranted }) => ($isGranted ? theme.tag.text : theme.color.textBodyLight)};
  font-size: 0.75rem;
  line-height: 1.5;
  ${({ $isGranted }) => !$isGranted && 'text-decoration: line-through;'}
`

/** What somebody may do. What they may not is struck through, and not read out. */
export const OrgRoleChips = ({ role }: { role: MemberRole }) => {
  const { t } = useTranslation()
  return (
    <Chips>
      {shownRights.map((right) => (
        <Chip key={right} $isGranted={role[right]} aria-hidden={role[right] ? undefined : true}>
          {t(`common:organization.${right}.title`)}
        </Chip>
      ))}
    </Chips>
  )
}
