import { useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { EVENTS, Joyride, type Options } from 'react-joyride'
import { VisuallyHidden } from '#renderer/design-system/type'
import { color } from '#shared/theme'
import type { TourStep } from '../steps/index.ts'
import { useTourStore } from '../store/index.ts'
import { TourDialog } from './tour-dialog.tsx'
import { TourTooltip } from './tour-tooltip.tsx'

/** Pages load when they are visited, which may take a moment. */
const TARGET_WAIT_MS = 4000

const options: Partial<Options> = {
  // Whoever speaks or uses the keyboard alone would have to press the beacon before each step.
  skipBeacon: true,
  arrowColor: color.tertiary,
  overlayColor: 'rgba(0, 0, 0, 0.5)',
  spotlightPadding: 4,
  targetWaitTimeout: TARGET_WAIT_MS,
  disableFocusTrap: true,
  dismissKeyAction: false,
  overlayClickAction: false,
  // The tip brings into sight what isn't; this would move the rest, too.
  skipScroll: true,
  zIndex: 1000,
}

/** A step without its element is passed over in the direction in which somebody goes. */
const passOver = (step: TourStep) => {
  const { steps, stepIndex, lastDirection, handleStepChange } = useTourStore.getState()
  if (steps[stepIndex] === step) handleStepChange(lastDirection)
}

/** Points at the step's element. It stays in reach while a dialog of the page is open. */
const Pointer = ({ step }: { step: TourStep }) => {
  const { t } = useTranslation()
  const [place, setPlace] = useState<HTMLElement | null>(null)
  /** Counts how often the element was lost: its page may be drawn anew under the tip. */
  const [losses, setLosses] = useState(0)
  const wasFound = useRef(false)
  const [title, content] = [t(step.title), t(step.content)]
  return createPortal(
    <div ref={setPlace} data-react-aria-top-layer>
      {/* Somebody who works in another program hears of the step there. */}
      <VisuallyHidden role="status">{!document.hasFocus() && place && `${title}. ${content}`}</VisuallyHidden>
      {place && (
        <Joyride
          key={losses}
          run
          continuous
          portalElement={place}
          tooltipComponent={TourTooltip}
          loaderComponent={null}
          options={{ ...options, hideOverlay: step.hideOverlay ?? false }}
          steps={[
            { target: step.target, title, content, placement: step.target === 'body' ? 'center' : 'auto' },
          ]}
          onEvent={({ type }) => {
            if (type === EVENTS.STEP_BEFORE) wasFound.current = true
            else if (type === EVENTS.TARGET_NOT_FOUND) {
              if (wasFound.current) setLosses(losses + 1)
              else passOver(step)
              wasFound.current = false
            }
          }}
        />
      )}
    </div>,
    document.body,
  )
}

/** Shows the running tour's step, as long as it belongs to this window. */
export const TourHost = () => {
  const { tourKey, steps, stepIndex, source } = useTourStore()
  const step = steps[stepIndex]
  if (step?.targetWindow !== source) return null
  const key = `${tourKey} ${stepIndex}`
  return step.dialog ? <TourDialog key={key} step={step} /> : <Pointer key={key} step={step} />
}
