import { useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { VisuallyHidden } from '#renderer/design-system/type'
import { useTourStore } from './store/index.ts'

export const TOUR_LAYER_ID = 'tour-layer'

const KEYBOARD_ARRIVES_MS = 500

/** Reads a step out to somebody who works in another program, and whose keyboard stays there. */
const SpokenStep = () => {
  const { t } = useTranslation()
  const step = useTourStore(({ steps, stepIndex, source }) =>
    steps[stepIndex]?.targetWindow === source ? steps[stepIndex] : undefined,
  )
  const text = step ? `${t(step.title)}. ${t(step.content)}` : ''
  const [told, setTold] = useState('')
  useEffect(() => {
    setTold('')
    // A window that opens for the step gets the keyboard in a moment, and the tip is read out for that.
    const timer = setTimeout(() => setTold(document.hasFocus() ? '' : text), KEYBOARD_ARRIVES_MS)
    return () => clearTimeout(timer)
  }, [text])
  return <VisuallyHidden role="status">{told}</VisuallyHidden>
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
