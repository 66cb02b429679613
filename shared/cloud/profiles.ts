import type { DevicePlatform, ProfileShare, ProfileUpdateModel, UserDeviceProfile } from '#shared/devices'
import type { VoiceLocale } from '#shared/localization'
import type { Nothing } from './account.ts'
import { endpoint } from './rest/index.ts'

/** Which public profiles are wanted; they come in pages. */
export interface PublicProfileQuery {
  locale?: VoiceLocale
  skip: number
  /** 25 unless it says otherwise. */
  take?: number
  isHidden: boolean
  /** Only those changed since, as an ISO date. */
  modifiedDate?: string
  platform: DevicePlatform
  searchText?: string
}

export interface ProfileShareRequest {
  expirationDate?: string
  isSingleUse: boolean
  isPublic: boolean
}

/** What the cloud makes a profile from. */
export interface ProfileGenerationRequest {
  /** The application that is to be controlled. */
  appName: string
  /** What the user wants to do there, in their own words. */
  description?: string
  defaultLocale: VoiceLocale
  platform: DevicePlatform
}

/** Writing a whole profile takes its time. */
const GENERATION_TIMEOUT_MS = 120_000

export const profileEndpoints = {
  getDeviceProfiles: endpoint<Nothing, UserDeviceProfile[]>('GET', '/api/profiles'),
  createProfile: endpoint<ProfileUpdateModel, UserDeviceProfile>('POST', '/api/profiles'),
  updateProfile: endpoint<ProfileUpdateModel, UserDeviceProfile>('PUT', '/api/profiles/:profileId'),
  deleteProfile: endpoint<Nothing, Nothing>('DELETE', '/api/profiles/:profileId'),
  generateUserDeviceProfile: endpoint<ProfileGenerationRequest, UserDeviceProfile>(
    'POST',
    '/api/generated-profiles',
    GENERATION_TIMEOUT_MS,
  ),
  shareProfile: endpoint<ProfileShareRequest, ProfileShare>('POST', '/api/profiles/:profileId/shares'),
  getProfileShares: endpoint<Nothing, ProfileShare[]>('GET', '/api/profiles/:profileId/shares'),
  disableProfileShare: endpoint<Nothing, Nothing>('DELETE', '/api/profile-shares/:shareId'),
  getPublicProfiles: endpoint<PublicProfileQuery, UserDeviceProfile[]>('GET', '/api/public-profiles'),
  getPublicProfileById: endpoint<Nothing, UserDeviceProfile>('GET', '/api/public-profiles/:profileId'),
}
