/** A field for key combinations, made up from a list instead of being pressed. */
export { keyOptions, keysOf, problemOf } from './shortcut-keys.ts'
export { ShortcutPicker } from './shortcut-picker.tsx'
