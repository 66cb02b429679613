import { enableCameraControls } from '#renderer/camera'
import { sendFromRenderer } from '#renderer/messaging'
import { i18n } from '#shared/localization'
import type { WorkspaceCard } from './workspace-card.ts'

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
}
