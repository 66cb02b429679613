/** How a window takes what somebody says. */
export { useVoiceCommandsStore } from './voice-commands-store.ts'
