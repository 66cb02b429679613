import { isEqual } from 'es-toolkit'
import { create } from 'zustand'
import { useAlertsStore } from '#renderer/alerts'
import { cloud, isLater, ListNews, readListCopy, writeCopy } from '#renderer/session'
import { ApiResult, type ProfileGenerationRequest, type ResultError } from '#shared/cloud'
import type { DevicePlatform, ProfileShare, UserDeviceProfile } from '#shared/devices'
import { publish } from '#shared/events'
import { i18n, type VoiceLocale } from '#shared/localization'
import { DEVICE_PROFILES } from '#shared/session'
import { type AssociatedProfile, associatedProgramsOf } from './associated-programs.ts'
import { filterProfiles, getIndicatorName } from './find-profiles.ts'
import { byName } from './public-profiles-store.ts'

interface ProfilesValues {
  /** The user's own, by name. */
  profiles: readonly UserDeviceProfile[]
  /** The own ones and then the default ones of the catalogue. */
  allProfiles: readonly UserDeviceProfile[]
  isLoading: boolean
  errors: readonly ResultError[]
  associatedProgramsList: ReadonlyMap<string, readonly AssociatedProfile[]>
  associatedProgramsAppNames: readonly string[]
  /** When `allProfiles` changed last. */
  lastModifiedDate: Date | null
}

export interface ProfilesState extends ProfilesValues {
  getProfiles(): Promise<ApiResult<UserDeviceProfile[]>>
  initializeFromStorage(): void
  /** Takes over the default profiles of the catalogue. */
  setDefaultProfiles(profiles: readonly UserDeviceProfile[]): void
  addProfile(profile: UserDeviceProfile): void
  updateProfile(profile: UserDeviceProfile): void
  removeLocalProfile(id: string): void
  deleteProfile(id: string, isSilent?: boolean): Promise<ApiResult>
  clearProfiles(): void
  createShareLink(
    profileId: string | undefined,
    isSingleUse: boolean,
    expires?: Date | null,
  ): Promise<ApiResult<ProfileShare>>
  getShares(profileId: string | undefined): Promise<ApiResult<ProfileShare[]>>
  deleteShare(shareId: string): Promise<ApiResult>
  generateProfile(request: ProfileGenerationRequest): Promise<ApiResult<UserDeviceProfile>>
  filterProfiles(
    query: string,
    platform: DevicePlatform | '',
    locale: VoiceLocale,
    interest?: string,
  ): UserDeviceProfile[]
  /** Its library is read when somebody asks for a profile by its name, and not with the first window. */
  fuzzySearchProfiles(text: string): Promise<UserDeviceProfile[]>
  getIndicatorName(name: string, isPublic?: boolean | null): string
  isPlatformSupportedProfile(profile: UserDeviceProfile | null | undefined, platform: DevicePlatform): boolean
}

const nothing: ProfilesValues = {
  profiles: [],
  allProfiles: [],
  isLoading: false,
  errors: [],
  associatedProgramsList: new Map(),
  associatedProgramsAppNames: [],
  lastModifiedDate: null,
}

/** The user's profiles, and every profile that can be chosen. */
export const useProfilesStore = create<ProfilesState>()((set, get) => {
  const news = new ListNews()
  const combine = (allProfiles: readonly UserDeviceProfile[]) => {
    const associatedProgramsList = associatedProgramsOf(allProfiles)
    set({
      allProfiles,
      associatedProgramsList,
      associatedProgramsAppNames: [...associatedProgramsList.keys()],
    })
  }
  const show = (own: readonly UserDeviceProfile[]) => {
    const profiles = byName(own)
    set({ profiles })
    const { allProfiles } = get()
    const offered = [...profiles, ...allProfiles.filter(({ isPublic }) => isPublic)]
    if (isEqual(offered, allProfiles)) return
    combine(offered)
    set({ lastModifiedDate: new Date() })
  }
  const keep = (profiles: readonly UserDeviceProfile[]) => {
    show(profiles)
    writeCopy(DEVICE_PROFILES, get().profiles)
  }
  /**
   * Has devices stop what they no longer may run: it was deleted, here or elsewhere, or belongs to an organization
   * that the person has left.
   */
  const tellGone = (before: readonly UserDeviceProfile[]) => {
    const { profiles } = get()
    for (const profile of before)
      if (!profiles.some(({ id }) => id === profile.id)) publish('profileDeleted', { profile })
  }
  const update = (profile: UserDeviceProfile) => {
    const { profiles } = get()
    const held = profiles.find(({ id }) => id === profile.id)
    // An answer may arrive after the news of what another device saved later.
    if (isLater(held, profile)) return
    if (held && !isEqual(held, profile)) keep(profiles.map((other) => (other === held ? profile : other)))
  }

  /** Runs a call of the cloud; what the caller is told of a failure is its own matter. */
  const ask = async <Data>(call: Promise<ApiResult<Data>>, failure: string, success?: string) => {
    set({ isLoading: true, errors: [] })
    const result = await call
    set({ isLoading: false })
    if (result.resultType !== 'Ok') set({ errors: [failure] })
    else if (success) useAlertsStore.getState().showSuccess(i18n.t(success))
    return result
  }

  return {
    ...nothing,

    getProfiles: () =>
      news.during(async (takeAgain) => {
        const result = await ask(cloud().profiles.getDeviceProfiles(), 'Error getting profiles')
        if (result.resultType === 'Ok' && result.data) {
          const before = get().profiles
          keep(result.data)
          takeAgain()
          tellGone(before)
        }
        return result
      }),
    initializeFromStorage: () => show(readListCopy<UserDeviceProfile>(DEVICE_PROFILES)),
    setDefaultProfiles: (defaults) => combine([...get().profiles, ...defaults]),

    addProfile: (profile) =>
      news.take(() => {
        const { profiles } = get()
        if (profiles.some(({ id }) => id === profile.id)) update(profile)
        else keep([...profiles, profile])
      }),
    updateProfile: (profile) => news.take(() => update(profile)),
    removeLocalProfile: (id) =>
      news.take(() => {
        const before = get().profiles
        const left = before.filter((profile) => profile.id !== id)
        if (left.length === before.length) return
        keep(left)
        tellGone(before)
      }),
    async deleteProfile(id, isSilent = false) {
      const success = isSilent ? undefined : 'common:profile.deleted'
      const result = await ask(cloud().profiles.deleteProfile(id), 'Error deleting profile', success)
      if (result.resultType === 'Ok') get().removeLocalProfile(id)
      return result
    },
    clearProfiles() {
      localStorage.removeItem(DEVICE_PROFILES)
      set(nothing)
    },

    async createShareLink(profileId, isSingleUse, expires) {
      if (!profileId) return ApiResult.Unexpected()
      const share = { expirationDate: expires?.toISOString(), isSingleUse, isPublic: true }
      const call = cloud().profiles.shareProfile(profileId, share)
      return ask(call, 'Error creating share link', 'common:profile.share.created')
    },
    async getShares(profileId) {
      if (!profileId) return ApiResult.Unexpected()
      return ask(cloud().profiles.getProfileShares(profileId), 'Error getting shares')
    },
    deleteShare: (shareId) =>
      ask(
        cloud().profiles.disableProfileShare(shareId),
        'Error deleting share link',
        'common:profile.share.deleted',
      ),
    generateProfile: (request) =>
      ask(
        cloud().profiles.generateUserDeviceProfile(request),
        'Error generating profile',
        'common:profile.generated',
      ),

    filterProfiles: (query, platform, locale, interest) =>
      filterProfiles(get().allProfiles, { query, platform, locale, interest }),
    fuzzySearchProfiles: async (text) => {
      const { searchProfiles } = await import('./search-profiles.ts')
      return searchProfiles(get().allProfiles, text)
    },
    getIndicatorName,
    isPlatformSupportedProfile: (profile, platform) =>
      !!profile && [undefined, null, '', 'generic', platform].includes(profile.platform),
  }
})
