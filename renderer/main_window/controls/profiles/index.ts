/** The user's profiles and those of the catalogue. */
export type { AssociatedProfile } from './associated-programs.ts'
export { followProfileChanges } from './changes.ts'
export { getFallbackProfile } from './fallback-profile.ts'
export { profileSaves } from './profile-saves.ts'
export { useProfilesStore } from './profiles-store.ts'
export { usePublicProfilesStore } from './public-profiles-store.ts'
export { useDefaultProfiles } from './use-default-profiles.ts'
export { useProfileCommands } from './use-profile-commands.ts'
