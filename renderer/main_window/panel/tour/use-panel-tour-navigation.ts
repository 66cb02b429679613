import { useEffect } from 'react'
import { useTourStore } from '#renderer/tour'
import { bringAbout, watchDeed } from './awaited.ts'
import { followCommands } from './follow-commands.ts'
import { followSenses } from './senses.ts'
import { applyStepEffects } from './step-effects.ts'
import { useModeAfterTour } from './use-mode-after-tour.ts'

/** Takes the panel to each step of a tour, and goes on when somebody has done what a step asks for. */
export const usePanelTourNavigation = (): void => {
  const step = useTourStore(({ steps, stepIndex }) => steps[stepIndex])
  useEffect(followCommands, [])
  useEffect(followSenses, [])
  useModeAfterTour()
  useEffect(() => {
    if (step?.targetWindow !== 'panel') return
    applyStepEffects(step.requiredState)
    const { awaits } = step
    if (!awaits) return
    const { stepIndex, handleStepChange } = useTourStore.getState()
    let wasDone: boolean | undefined
    const stop = watchDeed(awaits, (isDone) => {
      if (isDone === wasDone) return
      // It may be done twice before the next step is shown.
      const isShown = useTourStore.getState().stepIndex === stepIndex
      // What was done before doesn't count: the step would never be seen.
      if (isDone && wasDone === false && isShown) return handleStepChange('next')
      wasDone = isDone
      useTourStore.setState({ doneStep: isDone ? step : null })
    })
    return () => {
      stop()
      const now = useTourStore.getState()
      if (now.tourKey && now.stepIndex === stepIndex + 1) bringAbout(awaits)
    }
  }, [step])
}
