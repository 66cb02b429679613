import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDisclosure } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius, type IconName } from '#shared/theme'
import { Muted } from '../parts.ts'

const tips: readonly (readonly [tip: string, icon: IconName])[] = [
  ['focus', 'squaresFour'],
  ['folder', 'folder'],
  ['instructions', 'notes'],
  ['files', 'files'],
  ['tools', 'hub'],
  ['chats', 'chat'],
]

const Box = styled.section`
  margin-top: 1.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};

  h2 {
    margin: 0;
    font: inherit;
  }
`

const Summary = styled.button`
  display: flex;
  align-items: center;
  gap: 0.625rem;
  width: 100%;
  min-height: 3rem;
  padding: 0 1rem;
  border: 0;
  border-radius: inherit;
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 0.9375rem;
  font-weight: 600;
  text-align: start;
  cursor: pointer;

  & > :first-child {
    flex-shrink: 0;
    color: ${({ theme }) => theme.color.accent};
  }

  & > :last-child {
    margin-inline-start: auto;
  }
`

const List = styled.ul`
  display: grid;
  grid-template-columns: repeat(auto-fill, minmax(min(17rem, 100%), 1fr));
  gap: 1rem 1.5rem;
  margin: 0;
  padding: 0.25rem 1rem 1.125rem;
  list-style: none;

  li {
    display: grid;
    grid-template-columns: auto minmax(0, 1fr);
    gap: 0.125rem 0.625rem;
    font-size: 0.875rem;
  }

  strong {
    font-weight: 600;
  }

  li > :first-child {
    grid-row: span 2;
    color: ${({ theme }) => theme.color.accent};
  }
`

/** How projects are set up well. */
export const ProjectTips = ({ defaultOpen }: { defaultOpen: boolean }) => {
  const { t } = useTranslation()
  const { isOpen, id, toggle, caret } = useDisclosure(defaultOpen)
  return (
    <Box>
      <h2>
        <Summary type="button" {...toggle}>
          <Icon name="idea" size={1.25} />
          {t('common:projects.tips.title')}
          <Icon name={caret} size={1} />
        </Summary>
      </h2>
      {isOpen && (
        <List id={id}>
          {tips.map(([tip, icon]) => (
            <li key={tip}>
              <Icon name={icon} size={1.25} />
              <strong>{t(`common:projects.tips.${tip}.title`)}</strong>
              <Muted as="span">{t(`common:projects.tips.${tip}.body`)}</Muted>
            </li>
          ))}
        </List>
      )}
    </Box>
  )
}
