import { useTranslation } from 'react-i18next'
import { SpaceBetweenWrapper } from '../layout/index.ts'
import { Button } from './button.ts'

interface PrevNextButtonsProps {
  onPrevious(): void
  onNext(): void
  disablePrevious?: boolean
  disableNext?: boolean
  previousButtonText?: string
  nextButtonText?: string
}

/** Leafs through pages: back at one end of the row, on at the other. */
export const PrevNextButtons = (props: PrevNextButtonsProps) => {
  const { t } = useTranslation()
  const { previousButtonText = t('common:previous'), nextButtonText = t('common:next') } = props
  return (
    <SpaceBetweenWrapper>
      <Button
        data-again
        $color="secondary"
        $size="small"
        startIcon="previous"
        iconSize={1}
        disabled={props.disablePrevious}
        onClick={props.onPrevious}
      >
        {previousButtonText}
      </Button>
      <Button
        data-again
        $color="secondary"
        $size="small"
        endIcon="forward"
        iconSize={1}
        disabled={props.disableNext}
        onClick={props.onNext}
      >
        {nextButtonText}
      </Button>
    </SpaceBetweenWrapper>
  )
}
