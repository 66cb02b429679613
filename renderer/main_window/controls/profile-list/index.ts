/** Where people find the app controls that they have, and those that they can take. */
export { ProfileListEntry } from './profile-list-entry.tsx'
export { ProfilesPage } from './profiles-page.tsx'
export { useAddProfile } from './use-add-profile.ts'
