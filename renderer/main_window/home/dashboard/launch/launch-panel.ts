import { enableCameraControls } from '#renderer/camera'
import { sendFromRenderer } from '#renderer/messaging'
import { i18n } from '#shared/localization'
import type { WorkspaceCard } from './workspace-card.ts'

/** The second press of a double click brings the keyboard back to this window, and the panel needs it. */
const returnKeyboardAfterDoubleClick = () => {
  const follow = ({ detail }: MouseEvent) => {
    if (detail > 1) sendFromRenderer('panel-focus')
  }
  window.addEventListener('click', follow, { capture: true, once: true })
}

/** Has the panel open in the card's mode, with its prompt to go on from. */
export const launchPanel = async (card: WorkspaceCard): Promise<void> => {
  const { mode, promptKey, startVoice, dictation, startCamera } = card
  if (startCamera && !(await enableCameraControls())) return
  sendFromRenderer('panel-launch', {
    mode,
    text: promptKey && i18n.t(promptKey),
    startVoice,
    dictation,
    startCamera,
  })
  if (!startVoice && !startCamera) returnKeyboardAfterDoubleClick()
}
