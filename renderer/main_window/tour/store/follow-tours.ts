import { invokeFromRenderer, relayRendererEventsToLocalBus, sendFromRenderer } from '#renderer/messaging'
import type { SignOutStep } from '#renderer/session'
import { relayLocalEventsToRendererBus, subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { initiatorRef, useTourStore } from './tour-store.ts'

const announcements = ['tourStarted', 'tourStepChanged', 'tourEnded'] as const

/** Whoever comes late joins the tour that runs. */
const joinRunningTour = async () => {
  const running = await invokeFromRenderer('tour-running')
  const { tourKey, startTourFromKey } = useTourStore.getState()
  if (running && !tourKey) startTourFromKey('', running.tourKey, running.stepIndex)
}

/** Keeps this window's tour in step with the one of the other window. */
export const followTours = (): (() => void) => {
  const isOther = (initiator: string) => initiator !== initiatorRef.current
  const state = () => useTourStore.getState()
  const stop = together(
    relayLocalEventsToRendererBus(announcements, initiatorRef, sendFromRenderer),
    ...relayRendererEventsToLocalBus(announcements, initiatorRef),
    subscribe('tourStarted', ({ initiator, tourKey, stepIndex }) => {
      if (isOther(initiator)) state().startTourFromKey(initiator, tourKey, stepIndex)
    }),
    subscribe('tourStepChanged', ({ initiator, tourKey, stepIndex }) => {
      if (isOther(initiator)) state().updateStepIndex(initiator, stepIndex, tourKey)
    }),
    subscribe('tourEnded', ({ initiator, skipped }) => {
      if (isOther(initiator)) state().handleStopTour(initiator, skipped)
    }),
  )
  joinRunningTour().catch((error: unknown) => console.warn('The running tour is unknown', error))
  return stop
}

export const tourSignOut: SignOutStep = {
  name: 'tour',
  forget: () => useTourStore.getState().handleStopTour(initiatorRef.current, true),
}
