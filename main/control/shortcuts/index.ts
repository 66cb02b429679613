/**
 * Keys that work in every program.
 *
 * For others:
 * - `GlobalInputHook`: which keys and buttons people press, in any program
 */

export { GlobalShortcutService } from './global-shortcut-service.ts'
export {
  GlobalInputHook,
  type HeldModifiers,
  type InputListener,
  type MousePress,
  type PressListener,
  type PressWatch,
  type WheelTurn,
} from './input-hook.ts'
export { MacKeyWatch } from './mac-key-watch.ts'
export { OwnInput } from './own-input.ts'
export { followGlobalShortcuts, initializeGlobalShortcuts } from './reports.ts'
export { shortcutActions } from './shortcut-actions.ts'
