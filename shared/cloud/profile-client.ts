import type { ProfileUpdateModel } from '#shared/devices'
import {
  type NewProfile,
  type ProfileGenerationRequest,
  type ProfileShareRequest,
  type PublicProfileQuery,
  profileEndpoints,
} from './profiles.ts'
import type { RestClient } from './rest/index.ts'

/** The calls of the cloud that concern the user's profiles and those of the catalogue. */
export class ProfileClient {
  readonly #rest: RestClient

  constructor(rest: RestClient) {
    this.#rest = rest
  }

  getDeviceProfiles = () => this.#rest.call(profileEndpoints.getDeviceProfiles, {})

  /** With an id it can be asked for again: there is only one profile then, as it was sent last. */
  createProfile = (profile: NewProfile) => this.#rest.call(profileEndpoints.createProfile, profile)

  updateProfile = (profileId: string, profile: ProfileUpdateModel) =>
    this.#rest.call(profileEndpoints.updateProfile, profile, { profileId })

  deleteProfile = (profileId: string) => this.#rest.call(profileEndpoints.deleteProfile, {}, { profileId })

  generateUserDeviceProfile = (request: ProfileGenerationRequest) =>
    this.#rest.call(profileEndpoints.generateUserDeviceProfile, request)

  shareProfile = (profileId: string, share: ProfileShareRequest) =>
    this.#rest.call(profileEndpoints.shareProfile, share, { profileId })

  getProfileShares = (profileId: string) =>
    this.#rest.call(profileEndpoints.getProfileShares, {}, { profileId })

  disableProfileShare = (shareId: string) =>
    this.#rest.call(profileEndpoints.disableProfileShare, {}, { shareId })

  /** The profile behind a share link; not found when the link has expired, was removed or belongs to somebody. */
  openSharedProfile = (shareCode: string) =>
    this.#rest.call(profileEndpoints.openSharedProfile, {}, { shareCode })

  /** One page of the catalogue. */
  getPublicProfiles = (query: PublicProfileQuery) =>
    this.#rest.call(profileEndpoints.getPublicProfiles, query)

  getPublicProfileById = (profileId: string) =>
    this.#rest.call(profileEndpoints.getPublicProfileById, {}, { profileId })
}
