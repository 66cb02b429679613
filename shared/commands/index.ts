/**
 * Commands are texts: a spoken phrase is its own command, and every other input has a fixed one. This room
 * names them, tells their kinds apart and says how they are shown.
 *
 * For others:
 * - `matchesCommandTrigger`: whether a phrase or another input means a command, also when it was heard a
 *   little wrong
 */

export * from './built-in-controls.ts'
export { isCameraControl } from './camera-controls.ts'
export {
  createCommandNames,
  getCommandDisplayName,
  getDeviceControlIdTranslationBase,
  getMacroFallbackName,
} from './command-names.ts'
export * from './control-windows.ts'
export * from './display.ts'
export { getMacroForHotkey } from './hotkey.ts'
export * from './inputs/accelerator.ts'
export * from './inputs/external-keyboard.ts'
export * from './inputs/face.ts'
export * from './inputs/head.ts'
export * from './inputs/mouse-move.ts'
export * from './inputs/tilt.ts'
export * from './kinds.ts'
export { restAfterPhrase } from './rest-after-phrase.ts'
export * from './triggers.ts'
