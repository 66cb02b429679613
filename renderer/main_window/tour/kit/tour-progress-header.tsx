import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { borderRadius } from '#shared/theme'
import { skipButton, useTourStore } from '../store/index.ts'

const Line = styled.div`
  display: flex;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem;
  min-height: 2.5rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;

  & > button {
    min-height: 2.5rem;
  }
`

const Track = styled.div`
  height: 4px;
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.color.border};
  overflow: hidden;

  & > div {
    height: 100%;
    background: ${({ theme }) => theme.color.accent};
  }

  @media (forced-colors: active) {
    border: 1px solid CanvasText;

    & > div {
      background: Highlight;
      forced-color-adjust: none;
    }
  }
`

/** How far the tour has come, with the way out of it. */
export const TourProgressHeader = () => {
  const { t } = useTranslation()
  const total = useTourStore((state) => state.steps.length)
  const step = useTourStore((state) => state.stepIndex) + 1
  const text = t('tour:tour.step', { step, total })
  const percent = (step / total) * 100
  return (
    <div>
      <Line>
        {text}
        <Button $color="text" onClick={skipButton.press}>
          {t(skipButton.labelKey)}
        </Button>
      </Line>
      <Track role="progressbar" aria-valuenow={Math.round(percent)} aria-label={text}>
        <div style={{ width: `${percent}%` }} />
      </Track>
    </div>
  )
}
