/** Which profile the device runs, as the person works. */
export { useProfileSwitching } from './use-profile-switching.ts'
