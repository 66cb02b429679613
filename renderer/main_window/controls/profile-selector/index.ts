/** Chooses the app controls that a device runs. */
export { ProfileSelector } from './profile-selector.tsx'
