/**
 * What the windows may know about the computer itself.
 *
 * For others:
 * - `chooseToOpen`, `chooseToSave`: the system's dialogs for files, in front of the window that asks
 * - `showMessage`: a message or a question of the system, in front of a window or by itself
 */

export { registerPathRequests } from './chosen-paths.ts'
export {
  chooseToOpen,
  chooseToSave,
  type MessageDialog,
  type OpenDialog,
  type SaveDialog,
  showMessage,
} from './dialogs.ts'
export { openPrivacySettings } from './privacy-settings.ts'
export { registerComputerRequests } from './requests.ts'
export { showFile } from './show-file.ts'
