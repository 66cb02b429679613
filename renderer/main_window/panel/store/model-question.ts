import { sendFromRenderer } from '#renderer/messaging'
import { usePhiStore } from '#renderer/text-generation'
import { AI_INTRO_CHOICE } from '#shared/session'

/** Notes whether the models may be fetched, so that nobody is asked again, and begins with it. */
export const answerModelQuestion = (choice: 'accepted' | 'dismissed'): void => {
  localStorage.setItem(AI_INTRO_CHOICE, choice)
  usePhiStore.getState().setShowDownloadPrompt(false)
  if (choice === 'dismissed') return
  sendFromRenderer('models-download-for-texts')
  sendFromRenderer('models-download-for-workflows')
}
