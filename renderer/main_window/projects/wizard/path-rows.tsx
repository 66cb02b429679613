import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import type { IconName } from '#shared/theme'
import { Grow, Path } from '../parts.ts'

const Row = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.75rem;
  min-height: 3.25rem;
  padding: 0.5rem 0.5rem 0.5rem 0.875rem;
  font-size: 0.875rem;

  & > :first-child {
    flex-shrink: 0;
    color: ${({ theme }) => theme.color.accent};
  }

  strong {
    display: block;
    font-weight: 600;
    overflow-wrap: anywhere;
  }
`

const Missing = styled.span`
  display: block;
  color: ${({ theme }) => theme.color.error};
  font-size: 0.8125rem;
`

interface PathRowProps {
  icon: IconName
  name?: string
  /** Null before one is chosen. */
  path: string | null
  isMissing: boolean
  /** What can be done with it. */
  children: ReactNode
}

/** A file or a folder, and whether it is still there. */
export const PathRow = ({ icon, name, path, isMissing, children }: PathRowProps) => {
  const { t } = useTranslation()
  return (
    <Row>
      <Icon name={icon} size={1.5} />
      <Grow title={path ?? undefined}>
        {name && <strong>{name}</strong>}
        {path === null ? t('common:projects.fields.folder.none') : <Path>{path}</Path>}
        {isMissing && <Missing>{t('common:projects.fields.files.missing')}</Missing>}
      </Grow>
      {children}
    </Row>
  )
}
