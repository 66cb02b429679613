/** How a window takes what somebody says. */
export { followMicrophones } from './follow-microphones.ts'
export { followTones, useAudioBands } from './use-audio-bands.ts'
export { UNKNOWN_WORD, useVoiceCommandsStore, type WhisperLoadItem } from './voice-commands-store.ts'
