import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { keepFocusBeside } from '#renderer/design-system/lists'
import { BodySmall } from '#renderer/design-system/type'

/** Stays in sight however far down somebody chooses. */
const Bar = styled.div.attrs({ onClickCapture: keepFocusBeside })`
  position: sticky;
  z-index: 1;
  top: 0;
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem 1rem;
  padding-block: 0.5rem;
  background: ${({ theme }) => theme.color.background};
`

interface SelectionBarProps {
  count: number
  onDelete(): void
  onClear(): void
}

/** What can be done with the sessions that somebody chose. */
export const SelectionBar = ({ count, onDelete, onClear }: SelectionBarProps) => {
  const { t } = useTranslation()
  return (
    <Bar>
      <BodySmall role="status">{t('common:aiHistory.select.count', { count })}</BodySmall>
      <Button $color="danger" $size="small" startIcon="delete" iconSize={1} onClick={onDelete}>
        {t('common:aiHistory.select.delete')}
      </Button>
      <Button $color="simple" $size="small" onClick={onClear}>
        {t('common:aiHistory.select.clear')}
      </Button>
    </Bar>
  )
}
