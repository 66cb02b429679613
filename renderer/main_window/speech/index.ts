/** How a window takes what somebody says. */
export { /** @public */ selectAudioInputDevice } from './choose-microphone.ts'
export { followMicrophones } from './follow-microphones.ts'
export { MicrophoneInputSelect } from './microphone-input-select.tsx'
export { followTones, useAudioBands } from './use-audio-bands.ts'
export { UNKNOWN_WORD, useVoiceCommandsStore, type WhisperLoadItem } from './voice-commands-store.ts'
