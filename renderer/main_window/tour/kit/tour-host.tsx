import { useCallback, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { EVENTS, Joyride, type Options } from 'react-joyride'
import { color } from '#shared/theme'
import type { TourStep } from '../steps/index.ts'
import { useTourStore } from '../store/index.ts'
import { TOUR_LAYER_ID } from '../tour-layer.tsx'
import { awaitTarget } from './await-target.ts'
import { keepFree } from './keep-free.ts'
import { TourDialog } from './tour-dialog.tsx'
import { TourTooltip } from './tour-tooltip.tsx'

/** What is there may still have to appear. */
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

interface TipProps {
  readonly step: TourStep
  /** The element was there, and is gone. */
  onLost(): void
}

const Tip = ({ step, onLost }: TipProps) => {
  // The kit takes the place that it was given away when it ends.
  const [place, setPlace] = useState<HTMLElement | null>(null)
  const wasFound = useRef(false)
  const [isThere, setIsThere] = useState(false)
  const Words = useCallback(() => <TourTooltip step={step} />, [step])
  useEffect(() => awaitTarget(step.target, (found) => (found ? setIsThere(true) : passOver(step))), [step])
  return createPortal(
    <div ref={setPlace}>
      {place && isThere && (
        <Joyride
          run
          continuous
          portalElement={place}
          tooltipComponent={Words}
          {...(step.needs && { floatingOptions: { middleware: [keepFree] } })}
          loaderComponent={null}
          options={{ ...options, hideOverlay: step.hideOverlay ?? false }}
          steps={[
            {
              target: step.target,
              content: null,
              placement: step.target === 'body' ? 'center' : 'auto',
            },
          ]}
          onEvent={({ type }) => {
            if (type === EVENTS.STEP_BEFORE) wasFound.current = true
            else if (type === EVENTS.TARGET_NOT_FOUND && wasFound.current) onLost()
            else if (type === EVENTS.TARGET_NOT_FOUND) passOver(step)
          }}
        />
      )}
    </div>,
    document.getElementById(TOUR_LAYER_ID) ?? document.body,
  )
}

/** Points at the step's element, also when its page is drawn anew under the tip. */
const Pointer = ({ step }: { step: TourStep }) => {
  const [losses, setLosses] = useState(0)
  return <Tip key={losses} step={step} onLost={() => setLosses(losses + 1)} />
}

/** Shows the running tour's step, as long as it belongs to this window. */
export const TourHost = () => {
  const { tourKey, steps, stepIndex, source } = useTourStore()
  const step = steps[stepIndex]
  if (step?.targetWindow !== source) return null
  const key = `${tourKey} ${stepIndex}`
  return step.dialog ? <TourDialog key={key} step={step} /> : <Pointer key={key} step={step} />
}
