import { maxBy } from 'es-toolkit'
import { create } from 'zustand'
import { getOnLineStatus } from '#renderer/design-system/hooks'
import { cloud, readListCopy, writeCopy } from '#renderer/session'
import type { ApiResult, PublicProfileQuery, ResultError } from '#shared/cloud'
import {
  type DevicePlatform,
  getProfileInputKinds,
  type ProfileInputKind,
  type UserDeviceProfile,
} from '#shared/devices'
import { publish } from '#shared/events'
import { getLanguageOnly, getSupportedLocale, type VoiceLocale } from '#shared/localization'
import { DEFAULT_PROFILES, PROFILES_LAST_UPDATED_DATE } from '#shared/session'

interface PublicProfilesState {
  /** Those for the user's voice language and system, by name. */
  defaultProfiles: readonly UserDeviceProfile[]
  /** One page of the catalogue, newest first. */
  publicProfiles: readonly UserDeviceProfile[]
  isLoading: boolean
  errors: readonly ResultError[]

  /** Brings the default profiles up to date; from storage alone when offline or asked for. */
  loadPublicProfiles(locale: VoiceLocale, platform: DevicePlatform, isLocalOnly?: boolean): Promise<void>
  initializeFromStorage(locale: VoiceLocale): void
  loadDefaultProfilesFromRemote(
    locale: VoiceLocale,
    platform: DevicePlatform,
    changedSince?: string,
  ): Promise<UserDeviceProfile[]>
  saveDefaultProfilesToStorage(profiles: readonly UserDeviceProfile[]): void
  getPaginatedPublicProfiles(
    query: Omit<PublicProfileQuery, 'platform'>,
    platform: DevicePlatform,
  ): Promise<ApiResult<UserDeviceProfile[]>>
  getProfile(id: string, isLocalOnly?: boolean): Promise<UserDeviceProfile | null>
  getPublicProfileFeatures(id: string): ProfileInputKind[]
  isProfileLocaleMatch(profile: UserDeviceProfile, locale: VoiceLocale): boolean
  clearProfiles(): void
}

const PAGE = 25
const LOADING_FAILED = 'Error loading default profiles'

export const byName = (profiles: readonly UserDeviceProfile[]): UserDeviceProfile[] =>
  [...profiles].sort((a, b) => a.name.localeCompare(b.name))

/**
 * Up to when changes are known, by the cloud's clock: that of this computer may be ahead, and what was changed by then
 * would never come.
 */
const newestDateOf = (profiles: readonly UserDeviceProfile[]): string =>
  maxBy([...profiles], ({ modifiedDate }) => Date.parse(modifiedDate ?? '') || 0)?.modifiedDate ??
  new Date().toISOString()

/** Profiles of the catalogue. Those that fit the user are kept on this computer. */
export const usePublicProfilesStore = create<PublicProfilesState>()((set, get) => {
  /** Changes with every load: one that was overtaken belongs to another language. */
  let loads = 0
  const show = (profiles: readonly UserDeviceProfile[]) => {
    const defaultProfiles = byName(profiles)
    set({ defaultProfiles })
    publish('default-profiles-updated', defaultProfiles)
  }
  const storedFor = (locale: VoiceLocale) =>
    readListCopy<UserDeviceProfile>(DEFAULT_PROFILES).filter((profile) =>
      get().isProfileLocaleMatch(profile, locale),
    )

  return {
    defaultProfiles: [],
    publicProfiles: [],
    isLoading: false,
    errors: [],

    async loadPublicProfiles(locale, platform, isLocalOnly = false) {
      const load = ++loads
      if (isLocalOnly || !getOnLineStatus()) return get().initializeFromStorage(locale)
      const stored = storedFor(locale)
      // The cloud may take its time.
      if (get().defaultProfiles.length === 0) show(stored)
      // A profile for every language says nothing about whether those of this one were ever fetched.
      const isKnownLanguage = stored.some(({ defaultLocale }) => defaultLocale)
      const changedSince = (isKnownLanguage && localStorage.getItem(PROFILES_LAST_UPDATED_DATE)) || undefined
      const fetched = await get().loadDefaultProfilesFromRemote(locale, platform, changedSince)
      if (load !== loads) return
      if (fetched.length === 0) return show(stored)
      const merged = [...fetched, ...stored.filter(({ id }) => !fetched.some((profile) => profile.id === id))]
      if (get().errors.length === 0) return get().saveDefaultProfilesToStorage(merged)
      // The date stays as it was, or the pages that are missing would never come.
      writeCopy(DEFAULT_PROFILES, merged)
      show(merged)
    },

    initializeFromStorage: (locale) => show(storedFor(locale)),

    async loadDefaultProfilesFromRemote(locale, platform, modifiedDate) {
      set({ isLoading: true, errors: [] })
      const profiles: UserDeviceProfile[] = []
      for (let isMore = true; isMore; ) {
        const query = { locale, skip: profiles.length, take: PAGE, isHidden: false, modifiedDate, platform }
        const { resultType, data, errors } = await cloud().profiles.getPublicProfiles(query)
        if (resultType === 'Ok' && data) profiles.push(...data)
        else set({ errors: errors.length > 0 ? errors : [LOADING_FAILED] })
        isMore = resultType === 'Ok' && data?.length === PAGE
      }
      set({ isLoading: false })
      return profiles
    },

    saveDefaultProfilesToStorage(profiles) {
      localStorage.setItem(PROFILES_LAST_UPDATED_DATE, newestDateOf(profiles))
      writeCopy(DEFAULT_PROFILES, profiles)
      show(profiles)
    },

    async getPaginatedPublicProfiles(query, platform) {
      set({ isLoading: true, errors: [] })
      const result = await cloud().profiles.getPublicProfiles({ ...query, platform })
      if (result.resultType === 'Ok' && result.data) {
        const newestFirst = result.data.toSorted((a, b) =>
          (b.modifiedDate ?? '').localeCompare(a.modifiedDate ?? ''),
        )
        set({
          publicProfiles: newestFirst.map((profile) => ({
            ...profile,
            features: getProfileInputKinds(profile.configuration),
          })),
        })
      } else set({ errors: result.errors.length > 0 ? result.errors : ['Error getting profiles'] })
      set({ isLoading: false })
      return result
    },

    async getProfile(id, isLocalOnly = false) {
      const held = get().defaultProfiles.find((profile) => profile.id === id)
      if (held || isLocalOnly) return held ?? null
      return (await cloud().profiles.getPublicProfileById(id)).data ?? null
    },
    getPublicProfileFeatures: (id) =>
      get().publicProfiles.find((profile) => profile.id === id)?.features ?? [],

    isProfileLocaleMatch({ defaultLocale }, locale) {
      if (!defaultLocale) return true
      return (
        getSupportedLocale(defaultLocale, 'voice') === locale.toLowerCase() ||
        getLanguageOnly(defaultLocale) === getLanguageOnly(locale)
      )
    },

    clearProfiles() {
      localStorage.removeItem(DEFAULT_PROFILES)
      localStorage.removeItem(PROFILES_LAST_UPDATED_DATE)
      set({ defaultProfiles: [], publicProfiles: [], isLoading: false, errors: [] })
    },
  }
})
