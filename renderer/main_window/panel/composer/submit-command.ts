import { useVoiceCommandsStore } from '#renderer/speech'
import { publish } from '#shared/events'
import { actInProgram, isRemoteDevice } from '../device/index.ts'

/** Says on the panel's bus what was written, as if it had been spoken. */
const publishText = (text: string) => {
  const { isDictationMode, voicePausedCustomControls } = useVoiceCommandsStore.getState()
  if (isDictationMode)
    publish('voiceCommandDictation', { text, commandOnly: voicePausedCustomControls.has(text) })
  else publish('voiceCommandFinal', { text, isVoice: false })
}

/** Has the text carried out where the panel's commands go. False when it didn't get that far. */
export const submitCommand = async (text: string): Promise<boolean> => {
  if (!isRemoteDevice()) return actInProgram(() => publishText(text))
  publishText(text)
  return true
}
