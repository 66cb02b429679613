/** What the windows may know about the computer itself. */
export { openPrivacySettings } from './privacy-settings.ts'
export { registerComputerRequests } from './requests.ts'
