/**
 * What the windows may know about the computer itself.
 *
 * For others:
 * - `chooseToOpen`, `chooseToSave`: the system's dialogs for files, in front of the window that asks
 */

export { registerPathRequests } from './chosen-paths.ts'
export { chooseToOpen, chooseToSave, type OpenDialog, type SaveDialog } from './file-dialogs.ts'
export { openPrivacySettings } from './privacy-settings.ts'
export { registerComputerRequests } from './requests.ts'
export { showFile } from './show-file.ts'
