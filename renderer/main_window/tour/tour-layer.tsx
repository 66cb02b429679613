import { createPortal } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { VisuallyHidden } from '#renderer/design-system/type'
import { useTourStore } from './store/index.ts'

export const TOUR_LAYER_ID = 'tour-layer'

/** Reads a step out to somebody who works in another program, and whose keyboard stays there. */
const SpokenStep = () => {
  const { t } = useTranslation()
  const step = useTourStore(({ steps, stepIndex, source }) =>
    steps[stepIndex]?.targetWindow === source ? steps[stepIndex] : undefined,
  )
  return (
    <VisuallyHidden role="status">
      {step && !document.hasFocus() && `${t(step.title)}. ${t(step.content)}`}
    </VisuallyHidden>
  )
}

/**
 * Where tips are drawn, above the dialogs of the page. A dialog keeps people from everything that it didn't find when
 * it opened, so this has to be there from the beginning.
 */
export const TourLayer = () =>
  createPortal(
    <div id={TOUR_LAYER_ID} data-react-aria-top-layer>
      <SpokenStep />
    </div>,
    document.body,
  )
