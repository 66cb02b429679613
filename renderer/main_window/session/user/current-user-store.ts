import { difference, isEqual, pickBy, union } from 'es-toolkit'
import { create } from 'zustand'
import { pageValues } from '#renderer/messaging'
import {
  ApiResult,
  type PasswordChange,
  type PendingTerms,
  type ResultError,
  type UserAccount,
  type UserPreferences,
  type UserRestrictions,
} from '#shared/cloud'
import type { InterestId } from '#shared/devices'
import { publish } from '#shared/events'
import { type FeatureSwitch, optInFeatures } from '#shared/features'
import { initializeQueue } from '#shared/lib'
import { DefaultVoiceLocale, type LocalePreferences, type VoiceLocale } from '#shared/localization'
import { StorageIdUser, VOICE_MODEL_URL } from '#shared/session'
import { cloud } from '../cloud.ts'
import { ListNews } from '../list-news.ts'
import { onTopOfNewest } from '../on-top-of-newest.ts'
import { readCopy, writeCopy } from '../stored-copies.ts'
import { featuresOf } from './feature-switches.ts'
import { findVoiceModelUrl, knownVoiceModelUrl, showTextsIn, supportedLocales } from './locales.ts'

export interface UserLocalePreferences extends LocalePreferences {
  voiceModelUrl: string
}

interface CurrentUserValues {
  currentUser: UserAccount | null
  isEmailVerified: boolean
  hasNoOrgMemberships: boolean
  /** Terms that the user has yet to accept. */
  pendingTosConfig: PendingTerms | null
  /** Whether the main process is connected to the real-time hub. */
  signalRConnected: boolean
  /** Features that the user's organization has turned off; null until they are known. */
  restrictions: UserRestrictions | null
  userLocalePreferences: UserLocalePreferences | null
  voiceModelUrl: string
  /** The voice language has no model of its own, so the default one listens. */
  showUserFallbackDialog: boolean
  userBetaFeatureFlags: readonly FeatureSwitch[]
  isLoading: boolean
  errors: readonly ResultError[]
}

export interface CurrentUserState extends CurrentUserValues {
  isFeatureFlagEnabled(name: string): boolean
  getUserFeatureFlags(): FeatureSwitch[]

  loadCurrentUser(): Promise<ApiResult<UserAccount>>
  /** From the last copy on this computer. Without `isCloudAsked` no call leaves the window. */
  initializeFromStorage(isCloudAsked?: boolean): Promise<ApiResult<UserAccount>>
  checkAndUpdatePendingTos(): Promise<ApiResult>
  setPendingTosConfig(terms: PendingTerms | null): void
  /**
   * Saves what differs from the preferences as this window knows them, or from `before`: somebody may want back what an
   * earlier save is still to change. The others may be left out.
   */
  updateUserPreferences(
    preferences: Partial<UserPreferences>,
    before?: Partial<UserPreferences>,
  ): Promise<ApiResult<UserAccount>>
  updatePassword(change: PasswordChange): Promise<ApiResult>
  updateEmailPreferences(preferences: { isEmailOptIn: boolean }): Promise<ApiResult<UserAccount>>
  /** Notes what the person is interested in; the introduction is over with that. */
  completeIntroduction(interests: InterestId[]): Promise<ApiResult<UserAccount>>
  requestEmailVerificationResend(): Promise<ApiResult>
  deleteCurrentUser(): Promise<ApiResult>
  /** Saves both languages to the account and applies them. */
  saveUserLocales(preferences: LocalePreferences): Promise<ApiResult<LocalePreferences>>
  /** Applies languages to this window; the account keeps its own. */
  updateUserLocales(preferences: LocalePreferences, isCloudAsked?: boolean): Promise<ApiResult>
  setSignalRConnected(isConnected: boolean): void
  /** The account's address was verified elsewhere. */
  setEmailVerified(): void
  /** The account has these languages now. */
  setUserLocales(preferences: LocalePreferences): Promise<ApiResult>
  clearCurrentUser(): void
}

const nobody: CurrentUserValues = {
  currentUser: null,
  isEmailVerified: false,
  hasNoOrgMemberships: false,
  pendingTosConfig: null,
  signalRConnected: false,
  restrictions: null,
  userLocalePreferences: null,
  voiceModelUrl: '',
  showUserFallbackDialog: false,
  userBetaFeatureFlags: optInFeatures,
  isLoading: false,
  errors: [],
}

const noPreferences: UserPreferences = { featureFlags: [], isWarningConflictIndicatorsOptOut: false }

const isAccount = (copy: unknown): copy is UserAccount =>
  typeof copy === 'object' && copy !== null && 'userPreferences' in copy && 'localePreferences' in copy

/** The signed-in account as the windows see it. */
export const useCurrentUserStore = create<CurrentUserState>()((set, get) => {
  const preferenceSaves = initializeQueue()
  const news = new ListNews()
  /** Asked for last; until its voice model is found, an earlier one may still be on its way. */
  let wantedLocales: LocalePreferences | null = null
  const take = (account: UserAccount) => {
    const before = get().getUserFeatureFlags()
    set({
      currentUser: account,
      isEmailVerified: account.isEmailVerified,
      hasNoOrgMemberships: account.hasNoOrgMemberships,
      // Who belongs to no organization has no restrictions.
      restrictions: account.restrictions ?? { isRemoteControlDisabled: false },
    })
    publish('userUpdated', { user: account })
    const featureFlags = get().getUserFeatureFlags()
    if (featureFlags.join() !== before.join()) publish('userFeatureFlagsUpdated', { featureFlags })
  }
  const keep = (account: UserAccount) => {
    writeCopy(StorageIdUser, account)
    take(account)
  }
  /** Takes over what has just become of the account. */
  const change = (changes: Partial<UserAccount>) =>
    news.take(() => {
      const { currentUser } = get()
      if (currentUser) keep({ ...currentUser, ...changes })
    })

  /** Runs a call of the cloud and notes how it went; an account that comes back is the new one. */
  const ask = async <Data>(call: Promise<ApiResult<Data>>, use?: (data: Data) => unknown) => {
    set({ isLoading: true, errors: [] })
    const result = await call
    if (result.resultType !== 'Ok') set({ errors: result.errors })
    else if (result.data !== undefined) await use?.(result.data)
    set({ isLoading: false })
    return result
  }

  return {
    ...nobody,

    isFeatureFlagEnabled: (name) => (featuresOf(get().currentUser) as string[]).includes(name),
    getUserFeatureFlags: () => featuresOf(get().currentUser),

    loadCurrentUser: () =>
      news.during((takeAgain) =>
        ask(cloud().account.getCurrentUser(), (account) => {
          const known = get().currentUser ?? readCopy(StorageIdUser)
          const introduction = isAccount(known) && known.id === account.id ? known.introduction : null
          // It was over before, and the cloud couldn't be told then.
          const isLate = introduction?.isCompleted && account.introduction?.isCompleted === false
          keep(isLate ? { ...account, introduction } : account)
          takeAgain()
          if (isLate) void cloud().account.completeIntroduction({ interests: introduction.interests })
          return get().updateUserLocales((get().currentUser ?? account).localePreferences)
        }),
      ),

    async initializeFromStorage(isCloudAsked = true) {
      const copy = readCopy(StorageIdUser)
      if (!isAccount(copy)) return ApiResult.NotFound()
      take(copy)
      await get().updateUserLocales(copy.localePreferences, isCloudAsked)
      return ApiResult.Ok(copy)
    },

    async checkAndUpdatePendingTos() {
      const result = await cloud().account.getPendingTerms()
      if (result.resultType === 'Ok') set({ pendingTosConfig: result.data?.terms ?? null })
      return result
    },
    setPendingTosConfig: (pendingTosConfig) => set({ pendingTosConfig }),

    updateUserPreferences(preferences, before) {
      const known = { ...noPreferences, ...get().currentUser?.userPreferences, ...before }
      const wanted = { ...known, ...preferences }
      const turnedOff = difference(known.featureFlags, wanted.featureFlags)
      const turnedOn = difference(wanted.featureFlags, known.featureFlags)
      const save = () =>
        onTopOfNewest(cloud().account.getCurrentUser(), ({ userPreferences: newest }) =>
          cloud().account.updateUserPreferences({
            ...newest,
            ...pickBy(wanted, (value, name) => value !== known[name]),
            featureFlags: union(difference(newest.featureFlags, turnedOff), turnedOn),
          }),
        )
      return ask(preferenceSaves.run(save), keep)
    },
    updatePassword: (change) => ask(cloud().account.updatePassword(change)),
    updateEmailPreferences: (preferences) =>
      ask(
        preferenceSaves.run(() => cloud().account.updateEmailPreferences(preferences)),
        keep,
      ),
    completeIntroduction(interests) {
      const { currentUser } = get()
      // It counts at once: a cloud that is slow, or gone, is told again when the account is next loaded.
      if (currentUser) keep({ ...currentUser, introduction: { isCompleted: true, interests } })
      return ask(cloud().account.completeIntroduction({ interests }), (account) => {
        // Somebody may have signed out meanwhile.
        if (get().currentUser?.id === account.id) keep(account)
      })
    },
    requestEmailVerificationResend: () => ask(cloud().account.requestEmailVerification()),
    deleteCurrentUser: () => ask(cloud().account.deleteCurrentUser()),

    saveUserLocales(preferences) {
      const known = get().userLocalePreferences
      const changes = pickBy(preferences, (locale, name) => locale !== known?.[name])
      const save = onTopOfNewest(cloud().account.getCurrentUser(), ({ localePreferences: newest }) =>
        cloud().account.saveUserLocales({ ...newest, ...changes }),
      )
      return ask(save, (saved) => get().setUserLocales(saved))
    },

    async updateUserLocales(preferences, isCloudAsked = true) {
      const locales = supportedLocales(preferences)
      wantedLocales = locales
      await showTextsIn(locales)
      set({ isLoading: true })
      let voiceModelUrl = knownVoiceModelUrl()
      try {
        if (isCloudAsked) voiceModelUrl = await findVoiceModelUrl(locales)
      } catch (error) {
        set({ errors: [`Error loading voice model. ${error}`] })
      }
      if (!isEqual(locales, wantedLocales)) return ApiResult.Ok()
      const { userLocalePreferences: current, voiceModelUrl: before } = get()
      if (voiceModelUrl !== before) {
        localStorage.setItem(VOICE_MODEL_URL, voiceModelUrl)
        set({ voiceModelUrl })
      }
      // Whoever has read it isn't told again each time the account is loaded.
      if (voiceModelUrl !== before || locales.defaultVoiceLocale !== current?.defaultVoiceLocale) {
        const isDefaultModel = voiceModelUrl === pageValues().config.voiceModelUrl
        set({ showUserFallbackDialog: isDefaultModel && locales.defaultVoiceLocale !== DefaultVoiceLocale })
      }
      set({ isLoading: false })

      const isSame =
        current?.defaultLocale === locales.defaultLocale &&
        current.defaultVoiceLocale === locales.defaultVoiceLocale
      if (!isSame) {
        set({ userLocalePreferences: { ...locales, voiceModelUrl } })
        publish('userLocalePreferencesUpdated', { localePreferences: locales })
      }
      return ApiResult.Ok()
    },

    setSignalRConnected: (signalRConnected) => set({ signalRConnected }),
    setEmailVerified: () => change({ isEmailVerified: true }),
    setUserLocales(localePreferences) {
      // A start without the cloud, and the panel, take them from the copy of the account.
      change({ localePreferences })
      return get().updateUserLocales(localePreferences)
    },

    clearCurrentUser() {
      localStorage.removeItem(StorageIdUser)
      set(nobody)
    },
  }
})

/** The language in which the user speaks to Norvanta. */
export const spokenLocale = (): VoiceLocale =>
  useCurrentUserStore.getState().userLocalePreferences?.defaultVoiceLocale ?? DefaultVoiceLocale

/** Whether the recogniser knows the user's language. Without a model for that it listens to English. */
export const selectIsLanguageHeard = ({
  userLocalePreferences,
  voiceModelUrl,
}: Pick<CurrentUserValues, 'userLocalePreferences' | 'voiceModelUrl'>): boolean =>
  userLocalePreferences?.defaultVoiceLocale === DefaultVoiceLocale ||
  voiceModelUrl !== pageValues().config.voiceModelUrl

/** Whether the person has yet to meet the introduction. Whoever isn't known to be new has met it. */
export const selectIsNewcomer = ({ currentUser }: Pick<CurrentUserValues, 'currentUser'>): boolean =>
  currentUser?.introduction?.isCompleted === false

const noInterests: readonly InterestId[] = []
export const selectInterests = ({
  currentUser,
}: Pick<CurrentUserValues, 'currentUser'>): readonly InterestId[] =>
  currentUser?.introduction?.interests ?? noInterests
