/**
 * Commands are texts: a spoken phrase is its own command, and every other input has a fixed one. This
 * room names them, tells their kinds apart and says how they are shown.
 */
export * from './accelerator.ts'
export * from './built-in-controls.ts'
export { getCommandDisplayName, getMacroFallbackName } from './command-names.ts'
export * from './control-windows.ts'
export * from './display.ts'
export * from './external-keyboard.ts'
export * from './face.ts'
export * from './head.ts'
export { getMacroForHotkey } from './hotkey.ts'
export * from './kinds.ts'
export * from './mouse-move.ts'
export { isControlOffered } from './offered-controls.ts'
export { restAfterPhrase } from './rest-after-phrase.ts'
export * from './tilt.ts'
export * from './triggers.ts'
