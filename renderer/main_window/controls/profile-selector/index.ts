/** Chooses the app controls that a device runs. */
export { ProfileSelector } from './profile-selector.tsx'
export { useShownProfile } from './use-shown-profile.ts'
