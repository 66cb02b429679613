import { useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { VisuallyHidden } from '#renderer/design-system/type'
import type { TourStep } from './steps/index.ts'
import { useStepWords, useTourStore } from './store/index.ts'

export const TOUR_LAYER_ID = 'tour-layer'

const KEYBOARD_ARRIVES_MS = 500

const SpokenWords = ({ step }: { step: TourStep }) => {
  const { title, texts } = useStepWords(step)
  const text = `${title}. ${texts.join(' ')}`
  const [told, setTold] = useState('')
  useEffect(() => {
    setTold('')
    // A window that opens for the step gets the keyboard in a moment, and the tip is read out for that.
    const timer = setTimeout(() => setTold(document.hasFocus() ? '' : text), KEYBOARD_ARRIVES_MS)
    return () => clearTimeout(timer)
  }, [text])
  return told
}

/** Reads a step out to somebody who works in another program, and whose keyboard stays there. */
const SpokenStep = () => {
  const step = useTourStore(({ steps, stepIndex, source }) =>
    steps[stepIndex]?.targetWindow === source ? steps[stepIndex] : undefined,
  )
  return <VisuallyHidden role="status">{step && <SpokenWords step={step} />}</VisuallyHidden>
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
