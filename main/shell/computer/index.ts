/** What the windows may know about the computer itself. */

export { registerPathRequests } from './chosen-paths.ts'
export { openPrivacySettings } from './privacy-settings.ts'
export { registerComputerRequests } from './requests.ts'
export { showFile } from './show-file.ts'
