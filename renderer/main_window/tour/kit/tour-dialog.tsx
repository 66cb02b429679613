import { useId } from 'react'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { Dialog } from '#renderer/design-system/kit'
import { color } from '#shared/theme'
import type { TourStep } from '../steps/index.ts'
import { useStepWords, useTourStore } from '../store/index.ts'
import { StepTexts } from './step-texts.tsx'
import { TourButtons } from './tour-buttons.tsx'
import { TourProgressHeader } from './tour-progress-header.tsx'
import { UseCaseSlider } from './use-case-slider.tsx'

export const DialogBody = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
  padding: 0.75rem 1.5rem 1.5rem;
  font-size: 0.9375rem;
  line-height: 1.5;

  h2 {
    margin: 0;
    font-size: 1.25rem;
    font-weight: 700;
    line-height: 1.35;
  }
`

const Words = styled.div<{ $isCentred: boolean }>`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  ${({ $isCentred }) => $isCentred && 'align-items: center; text-align: center;'}
`

/** A step that is about no place in particular. */
export const TourDialog = ({ step }: { step: TourStep }) => {
  const { title, texts } = useStepWords(step)
  const isInTrouble = useTourStore(({ trouble }) => trouble !== null)
  const { dialog } = step
  const [titleId, contentId] = [useId(), useId()]
  const icon = isInTrouble ? undefined : dialog?.decorator
  return (
    <Dialog open maxWidth="xs" fullWidth aria-labelledby={titleId} aria-describedby={contentId}>
      <DialogBody>
        <TourProgressHeader />
        <Words $isCentred={icon !== undefined}>
          {icon && <Icon name={icon.icon} size={icon.size} color={color.tertiary} />}
          <h2 id={titleId}>{title}</h2>
          <StepTexts id={contentId} texts={texts} />
        </Words>
        {dialog?.body === 'usecaseSlider' && <UseCaseSlider />}
        <TourButtons />
      </DialogBody>
    </Dialog>
  )
}
