import { DictationTyping } from '#main/speech/typing'
import type { ControlServices } from './control.ts'

/** Speech that becomes text in the person's program. */
export const buildSpeechServices = ({ keyboardMouseService }: ControlServices) => ({
  dictationTyping: new DictationTyping(keyboardMouseService),
})

export type SpeechServices = ReturnType<typeof buildSpeechServices>
