import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ToolButton } from '../tiny/index.ts'
import { LightXSmall } from '../type/index.ts'

const Row = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
`

interface PagerProps {
  /** Says which entries are shown. */
  range: string
  hasPrevious: boolean
  hasNext: boolean
  /** By how many pages. */
  onTurn(pages: 1 | -1): void
}

/** The way through a list that has several pages. */
export const Pager = ({ range, hasPrevious, hasNext, onTurn }: PagerProps) => {
  const { t } = useTranslation()
  if (!hasPrevious && !hasNext) return <LightXSmall>{range}</LightXSmall>
  const look = { iconSize: 1, iconWeight: 'bold', variant: 'diminished' } as const
  return (
    <Row>
      <LightXSmall>{range}</LightXSmall>
      <ToolButton
        data-again
        {...look}
        icon="previous"
        label={t('common:pager.previous')}
        disabled={!hasPrevious}
        onClick={() => onTurn(-1)}
      />
      <ToolButton
        data-again
        {...look}
        icon="forward"
        label={t('common:pager.next')}
        disabled={!hasNext}
        onClick={() => onTurn(1)}
      />
    </Row>
  )
}
