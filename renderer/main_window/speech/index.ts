/** What is said, and what becomes of it. */
export { useCapturedTexts } from './use-captured-texts.ts'
export { useVoiceCommandsStore } from './voice-commands-store.ts'
