import { actInProgram } from '#renderer/controls/commands'
import { useVoiceCommandsStore } from '#renderer/speech'
import { publish } from '#shared/events'
import { isRemoteDevice } from '../device/index.ts'

/** More are never on their way at once. */
const KEPT_TEXTS = 10
let submitted: readonly string[] = []

/** The texts that were written here of late, the newest last, whose outcome may still be on its way. */
export const submittedTexts = (): readonly string[] => submitted
export const forgetSubmitted = (text: string): void => {
  const at = submitted.lastIndexOf(text)
  submitted = submitted.filter((_, index) => index !== at)
}

/** When the last text was sent: what is done for it begins later, and people may be elsewhere by then. */
let lastSent = { text: '', at: 0 }
/** Gives it once: somebody may say the same later. */
export const takeSentAt = (text: string): number | undefined => {
  const { at } = lastSent
  if (lastSent.text !== text.trim()) return undefined
  lastSent = { text: '', at: 0 }
  return at
}

interface SubmitOptions {
  /** It is a command that was pressed, and no text of somebody's own. */
  isPressed?: boolean
}

/** Says on the panel's bus what was written, as if it had been spoken. */
const publishText = (text: string, { isPressed = false }: SubmitOptions) => {
  const { isDictationMode, voicePausedCustomControls } = useVoiceCommandsStore.getState()
  if (!isPressed) submitted = [...submitted, text].slice(-KEPT_TEXTS)
  if (isDictationMode)
    publish('voiceCommandDictation', { text, commandOnly: isPressed || voicePausedCustomControls.has(text) })
  else publish('voiceCommandFinal', { text, isVoice: false })
}

/** Has the text carried out where the panel's commands go. False when it didn't get that far. */
export const submitCommand = async (text: string, options: SubmitOptions = {}): Promise<boolean> => {
  lastSent = { text: text.trim(), at: Date.now() }
  if (!isRemoteDevice()) return actInProgram(() => publishText(text, options))
  publishText(text, options)
  return true
}
