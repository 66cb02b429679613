import { useEffect } from 'react'
import { useTourStore } from '#renderer/tour'
import { bringAbout, whenDone } from './awaited.ts'
import { followCommands } from './follow-commands.ts'
import { applyStepEffects } from './step-effects.ts'

/** Takes the panel to each step of a tour, and goes on when somebody has done what a step asks for. */
export const usePanelTourNavigation = (): void => {
  const step = useTourStore(({ steps, stepIndex }) => steps[stepIndex])
  useEffect(followCommands, [])
  useEffect(() => {
    if (step?.targetWindow !== 'panel') return
    applyStepEffects(step.requiredState)
    const { awaits } = step
    if (!awaits) return
    const { stepIndex, handleStepChange } = useTourStore.getState()
    const stop = whenDone(awaits, () => {
      // It may be done twice before the next step is shown.
      if (useTourStore.getState().stepIndex === stepIndex) handleStepChange('next')
    })
    return () => {
      stop()
      const now = useTourStore.getState()
      if (now.tourKey && now.stepIndex === stepIndex + 1) bringAbout(awaits)
    }
  }, [step])
}
