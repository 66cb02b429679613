import { initiatorRef, useTourStore } from './tour-store.ts'

interface TourButton {
  readonly labelKey: string
  press(): void
}

const go = (direction: 'next' | 'prev') => () => useTourStore.getState().handleStepChange(direction)

export const skipButton: TourButton = {
  labelKey: 'tour:tour.skipTour',
  press: () => useTourStore.getState().handleStopTour(initiatorRef.current, true),
}
export const backButton: TourButton = { labelKey: 'common:back', press: go('prev') }

const nextLabel = (stepIndex: number, total: number): string => {
  if (stepIndex === 0) return 'tour:tour.startTour'
  return stepIndex === total - 1 ? 'tour:tour.finishTour' : 'common:next'
}
export const nextButton = (stepIndex: number, total: number): TourButton => ({
  labelKey: nextLabel(stepIndex, total),
  press: go('next'),
})

/**
 * Presses the button of the running tour whose name is meant, in whichever window the step is shown. "Next" stands
 * for the first and the last step's button, too. False when there is none.
 */
export const pressTourButton = (isMeant: (labelKey: string) => boolean): boolean => {
  const { tourKey, steps, stepIndex } = useTourStore.getState()
  if (!tourKey) return false
  const next = nextButton(stepIndex, steps.length)
  const buttons = [next, { ...next, labelKey: 'common:next' }, skipButton]
  if (stepIndex > 0) buttons.push(backButton)
  const meant = buttons.find(({ labelKey }) => isMeant(labelKey))
  meant?.press()
  return meant !== undefined
}
