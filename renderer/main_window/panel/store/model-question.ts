import { create } from 'zustand'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { usePhiStore } from '#renderer/text-generation'
import { AI_INTRO_CHOICE } from '#shared/session'
import { useDesktopPanelStore } from './desktop-panel-store.ts'

/** Whether there is a model that the person can be asked about. */
export const useModelOfferStore = create(() => ({ isOffered: true }))

/** Ends the request that waits for the answer. */
let answerRequest: ((isAllowed: boolean) => void) | null = null

const needsNoQuestion = async (): Promise<boolean> =>
  (await invokeFromRenderer('models-is-downloaded')) ||
  // The request itself tells that there is no room.
  !(await invokeFromRenderer('models-fits-on-disk'))

/** Whether a text or a job may begin at once: its model is here, or the person was asked about it before. */
export const isModelSettled = async (): Promise<boolean> =>
  localStorage.getItem(AI_INTRO_CHOICE) !== null || needsNoQuestion().catch(() => true)

/** Asks whether the model may be fetched that a request needs. A later request takes the place of one that waits. */
export const askForModel = async (): Promise<boolean> => {
  answerRequest?.(false)
  const answer = new Promise<boolean>((resolve) => {
    answerRequest = resolve
  })
  useModelOfferStore.setState({ isOffered: await invokeFromRenderer('models-is-offered').catch(() => true) })
  usePhiStore.getState().setShowDownloadPrompt(true)
  useDesktopPanelStore.getState().updateIsOpen(true)
  return answer
}

/** Asks the cloud for its models once more. With one of them the question about it takes its place. */
export const lookForOffer = async (): Promise<void> =>
  useModelOfferStore.setState({ isOffered: await invokeFromRenderer('models-ask-again').catch(() => false) })

/** False when the person doesn't want the model that their request needs. */
export const mayUseModel = async (): Promise<boolean> => (await isModelSettled()) || askForModel()

/** Notes whether the models may be fetched, so that nobody is asked again, and begins with it. */
export const answerModelQuestion = (choice: 'accepted' | 'dismissed'): void => {
  const isAllowed = choice === 'accepted'
  // Who was told that there is none has yet to be asked.
  if (useModelOfferStore.getState().isOffered) localStorage.setItem(AI_INTRO_CHOICE, choice)
  usePhiStore.getState().setShowDownloadPrompt(false)
  if (isAllowed) {
    sendFromRenderer('models-download-for-texts')
    sendFromRenderer('models-download-for-workflows')
  }
  answerRequest?.(isAllowed)
  answerRequest = null
}
