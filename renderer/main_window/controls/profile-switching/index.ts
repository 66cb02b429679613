/** Which profile the device runs, as the person works. */
export { chooseProfile } from './choose-profile.ts'
export { useProfileSwitching } from './use-profile-switching.ts'
