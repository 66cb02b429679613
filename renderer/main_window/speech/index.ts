/** How a window takes what somebody says. */
export { selectAudioInputDevice } from './choose-microphone.ts'
export { followMicrophones } from './follow-microphones.ts'
export { HoldDictationCapture } from './hold/hold-dictation-capture.ts'
export { HoldDictationRecognizer } from './hold/hold-dictation-recognizer.ts'
export * from './hold/hold-dictation-state.ts'
export { SpeechPieces } from './hold/speech-pieces.ts'
export { useHoldDictationStatus } from './hold/use-hold-dictation-status.ts'
export { MicrophoneInputSelect } from './microphone-input-select.tsx'
export { followTones, useAudioBands } from './use-audio-bands.ts'
export {
  selectIsDeaf,
  UNKNOWN_WORD,
  useVoiceCommandsStore,
  type WhisperLoadItem,
} from './voice-commands-store.ts'
