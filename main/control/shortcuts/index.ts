/** Keys that work in every program. */
export { GlobalShortcutService } from './global-shortcut-service.ts'
/** @public Dictation by holding keys, and the recorder of demonstrations, listen through it. */
export { GlobalInputHook } from './input-hook.ts'
export { followGlobalShortcuts, initializeGlobalShortcuts } from './reports.ts'
export { shortcutActions } from './shortcut-actions.ts'
