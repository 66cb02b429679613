/** Where people find the app controls that they have, and those that they can take. */
export { ProfilesPage } from './profiles-page.tsx'
export { useAddProfile } from './use-add-profile.ts'
