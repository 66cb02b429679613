/** From a command in this window to what it does, here or on another device. */
export { actInProgram } from './act-in-program.ts'
export { joinAutoMode } from './auto-mode.ts'
export { onUnknownText } from './follow-speech.ts'
export { routeDictation } from './route-command.ts'
export { isDictationCommand } from './run-text.ts'
export { isCommandUnderway } from './underway.ts'
export { useCommandHandlers } from './use-command-handlers.ts'
export { useVoiceMouseStore } from './voice-mouse-store.ts'
