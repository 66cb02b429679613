export { firstProfile } from './first-profile.ts'
export { generatedProfile } from './generated-profile.ts'
export { PublicProfiles } from './public-profiles.ts'
export { stableId } from './stable-id.ts'
