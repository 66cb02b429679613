import type {
  DevicePlatform,
  ProfileInputKind,
  ProfileShare,
  ProfileUpdateModel,
  UserDeviceProfile,
} from '#shared/devices'
import type { VoiceLocale } from '#shared/localization'
import type { Nothing } from './account.ts'
import { endpoint, listWith, recordWith } from './rest/index.ts'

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

export interface NewProfile extends ProfileUpdateModel {
  id?: string
}

export interface ProfileShareRequest {
  expirationDate?: string
  isSingleUse: boolean
  isPublic: boolean
}

/** A request to the cloud to make a profile. */
export interface ProfileGenerationRequest {
  /** The application that is to be controlled. */
  appName: string
  /** The user's wishes there, in their own words. */
  description?: string
  /** How the user wants to give the commands; at least one. */
  inputKinds: ProfileInputKind[]
  /** Every key and mouse button gets its usual phrase as well. */
  isDefaultBindingsIncluded: boolean
  defaultLocale: VoiceLocale
  platform: DevicePlatform
}

/** The page of a share link, on the portal and in the application. */
export const SHARED_PROFILE_PATH = '/profileshare/copy/:shareCode'

/** The link that people send one another to share a profile. */
export const getShareLink = (portalUrl: string, accessCode: string): string =>
  portalUrl + SHARED_PROFILE_PATH.replace(':shareCode', encodeURIComponent(accessCode))

/** Writing a whole profile takes its time. */
const GENERATION_TIMEOUT_MS = 120_000
/** Somebody's work travels with it, which a slow cloud must not seem to have refused. */
const SAVE_TIMEOUT_MS = 30_000

export const profileEndpoints = {
  getDeviceProfiles: listWith(
    endpoint<Nothing, UserDeviceProfile[]>('GET', '/api/profiles'),
    'name',
    'configuration',
  ),
  createProfile: recordWith(
    endpoint<NewProfile, UserDeviceProfile>('POST', '/api/profiles', SAVE_TIMEOUT_MS),
    'id',
    'name',
    'configuration',
  ),
  updateProfile: recordWith(
    endpoint<ProfileUpdateModel, UserDeviceProfile>('PUT', '/api/profiles/:profileId', SAVE_TIMEOUT_MS),
    'id',
    'name',
    'configuration',
  ),
  deleteProfile: endpoint<Nothing, Nothing>('DELETE', '/api/profiles/:profileId'),
  generateUserDeviceProfile: recordWith(
    endpoint<ProfileGenerationRequest, UserDeviceProfile>(
      'POST',
      '/api/generated-profiles',
      GENERATION_TIMEOUT_MS,
    ),
    'name',
    'configuration',
  ),
  shareProfile: recordWith(
    endpoint<ProfileShareRequest, ProfileShare>('POST', '/api/profiles/:profileId/shares'),
    'accessCode',
  ),
  getProfileShares: listWith(
    endpoint<Nothing, ProfileShare[]>('GET', '/api/profiles/:profileId/shares'),
    'id',
  ),
  disableProfileShare: endpoint<Nothing, Nothing>('DELETE', '/api/profile-shares/:shareId'),
  /**
   * The profile of a share link, without the ids of the account that shares it. It is a POST because a link for a
   * single use belongs to the first account that opens it, which may open it again.
   */
  openSharedProfile: recordWith(
    endpoint<Nothing, UserDeviceProfile>('POST', '/api/shared-profiles/:shareCode'),
    'name',
    'configuration',
  ),
  getPublicProfiles: listWith(
    endpoint<PublicProfileQuery, UserDeviceProfile[]>('GET', '/api/public-profiles'),
    'name',
    'configuration',
  ),
  getPublicProfileById: recordWith(
    endpoint<Nothing, UserDeviceProfile>('GET', '/api/public-profiles/:profileId'),
    'name',
    'configuration',
  ),
}
