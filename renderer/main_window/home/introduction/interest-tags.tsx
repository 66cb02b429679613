import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { INTERESTS } from '#renderer/interests'
import { selectInterests, useCurrentUserStore } from '#renderer/session'
import { borderRadius } from '#shared/theme'

const Tags = styled.ul`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
  margin: 0;
  padding: 0;
  list-style: none;
`

const Tag = styled.li`
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  padding: 0.25rem 0.75rem;
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.tag.background};
  color: ${({ theme }) => theme.tag.text};
  font-size: 0.875rem;
`

/** What somebody has said to be interested in. */
export const InterestTags = () => {
  const { t } = useTranslation()
  const chosen = useCurrentUserStore(selectInterests)
  if (chosen.length === 0) return null
  return (
    <Tags>
      {INTERESTS.filter(({ id }) => chosen.includes(id)).map(({ id, icon, labelKey }) => (
        <Tag key={id}>
          <Icon name={icon} size={1.125} />
          {t(labelKey)}
        </Tag>
      ))}
    </Tags>
  )
}
