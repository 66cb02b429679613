import { create } from 'zustand'
import { useAlertsStore } from '#renderer/alerts'
import { profileSaves, useProfilesStore, usePublicProfilesStore } from '#renderer/controls/profiles'
import { pageValues } from '#renderer/messaging'
import { cloud } from '#renderer/session'
import { ApiResult } from '#shared/cloud'
import {
  getDefaultKeyMapping,
  type MacroCommand,
  type ProfileHotkey,
  type ProfileUpdateModel,
  type UserDeviceProfile,
} from '#shared/devices'
import { publish } from '#shared/events'
import { DefaultVoiceLocale, i18n } from '#shared/localization'
import { readSharedProfile } from '#shared/remote-control'
import { blankContent, configurationOf, contentOf, isDeprecatedButton } from './content.ts'
import { convertButton, nameButton } from './hotkeys.ts'
import { freeName, isTakenName, nameErrors } from './names.ts'
import type { EditedMacro, ProfileConflictGroup, ProfileContent } from './records.ts'
import { customControlConflicts } from './rules/custom-control-conflicts.ts'
import { profileErrors, profileWarnings } from './rules/groups.ts'
import { isSameVersion, withStarsOf } from './versions.ts'

export type SaveResult = ApiResult<UserDeviceProfile, ApiResult['resultType'] | 'OkWithWarnings'>
export const isSaved = ({ resultType }: SaveResult): boolean =>
  resultType === 'Ok' || resultType === 'OkWithWarnings'

/** Which version of a profile stays when two devices changed it; null when somebody closes the question. */
type VersionChoice = 'own' | 'other' | null

interface EditProfileValues extends ProfileContent {
  /** Missing until the profile was saved. */
  id: string | undefined
  /** The editor holds a profile, which may be a blank one. */
  isLoaded: boolean
  description: string | null | undefined
  imageUri: string | null | undefined
  /** The organization to save the profile under. */
  organizationId: string | null
  originatedByProfileId: string | null | undefined
  /** The profile as it was loaded or saved last. */
  originalProfile: UserDeviceProfile | undefined
  hasChanges: boolean
  isSaving: boolean
  /** Shown read-only. */
  isPreview: boolean
  isLoading: boolean
  /** Searches the macros. */
  filter: string
  /** The macro on the page of new ones, until it joins the others: whoever looks back at those finds it again. */
  newMacro: EditedMacro | null
  /** The loaded profile has buttons of an older form. */
  isDeprecatedHotkey: boolean
  /** A blank profile gets the usual phrases for its keys. */
  isDefaultBindingsIncluded: boolean
  profileConflictErrors: readonly ProfileConflictGroup[]
  profileConflictWarnings: readonly ProfileConflictGroup[]
  isProfileConflictsAcknowledged: boolean
  /** What another device saved meanwhile, while a save waits for `chooseVersion`. */
  newerVersion: UserDeviceProfile | null
}

export interface EditProfileState extends EditProfileValues {
  /** Loads a profile; unsaved edits are gone. */
  updateProfileState(profile: UserDeviceProfile): void
  setDefaultProfile(locale: string): void
  /** Goes back to the profile as it was loaded or saved last. */
  discardChanges(): void
  /** Holds no profile any more. */
  unloadProfile(): void
  getClonedProfile(
    profile: UserDeviceProfile,
    originId: string | null | undefined,
    name?: string,
  ): UserDeviceProfile
  getPublicProfileNameIfDuplicate(): string
  isDuplicateName(name: string): boolean
  /** What a share link leads to, for looking at it. */
  loadPreview(shareCode: string): Promise<ApiResult<UserDeviceProfile>>
  loadPublicPreview(profileId: string): Promise<ApiResult<UserDeviceProfile>>
  setIsPreview(isPreview: boolean): void
  resetPreviewStatus(): void
  getUserDeviceProfileFromState(): UserDeviceProfile

  updateName(name: string): void
  updateMacros(macros: readonly EditedMacro[]): void
  updateHotkeys(hotkeys: readonly ProfileHotkey[]): void
  updateCommandKeyMappings(bindings: ProfileContent['commandKeyMappings']): void
  updateAudioEvents(events: ProfileContent['audioEvents']): void
  updateDictationCommands(commands: readonly string[]): void
  updateAssociatedPrograms(programs: readonly string[]): void
  updateSuggestedGeneratePrompts(prompts: readonly string[]): void
  updateSuggestedRewritePrompts(prompts: readonly string[]): void
  setOrganizationId(id: string | null): void
  setFilter(filter: string): void
  setNewMacro(macro: EditedMacro | null): void
  setHasChanges(hasChanges: boolean): void
  setIsDeprecatedHotkey(isDeprecated: boolean): void
  setIsDefaultBindingsIncluded(isIncluded: boolean): void
  setIsConflictsAcknowledged(isAcknowledged: boolean): void

  /** Makes or renames the button of a macro's input, and gives its `localId`. */
  updateHotkeyFromMacro(
    command: string,
    macro: EditedMacro,
    position: number,
    oldCommand: string,
  ): string | undefined
  removeHotkeyFromMacro(input: MacroCommand): void
  /** Gives a button of the older form, and the macro that it runs, the form of today. */
  updateDeprecatedHotkey(button: ProfileHotkey, macros: readonly EditedMacro[]): void
  resetKeybindingsToDefault(): void
  resetKeybindingsToEmpty(): void

  /** Saves to the account. Whoever asks while a save runs gets a save of what changed since. */
  saveChanges(): Promise<SaveResult>
  chooseVersion(choice: VersionChoice): void
}

const nothing: EditProfileValues = {
  ...blankContent(DefaultVoiceLocale, false),
  id: undefined,
  isLoaded: false,
  description: undefined,
  imageUri: undefined,
  organizationId: null,
  originatedByProfileId: undefined,
  originalProfile: undefined,
  hasChanges: false,
  isSaving: false,
  isPreview: false,
  isLoading: false,
  filter: '',
  newMacro: null,
  isDeprecatedHotkey: false,
  isDefaultBindingsIncluded: true,
  profileConflictErrors: [],
  profileConflictWarnings: [],
  isProfileConflictsAcknowledged: false,
  newerVersion: null,
}

const withoutFindings = {
  profileConflictErrors: [],
  profileConflictWarnings: [],
  isProfileConflictsAcknowledged: false,
} as const

/** The one profile that the window shows or edits. Nothing reaches the account before `saveChanges`. */
export const useEditProfileStore = create<EditProfileState>()((set, get) => {
  const alerts = () => useAlertsStore.getState()
  /** Rises with every edit, so that a save knows whether it has everything. */
  let edits = 0
  /** Rises with every profile that is loaded: what was asked for another one comes too late. */
  let loads = 0
  let answer: ((choice: VersionChoice) => void) | null = null

  const beginLoad = (): number => {
    answer?.(null)
    return ++loads
  }

  const newestOf = (id: string | undefined) =>
    id ? useProfilesStore.getState().profiles.find((profile) => profile.id === id) : undefined
  const newest = () => newestOf(get().id)

  const findErrors = (): string | null => {
    const state = get()
    const input = { ...state, profileId: state.id, t: i18n.t }
    const profileConflictErrors = [...nameErrors(state.name, state.id, i18n.t), ...profileErrors(input)]
    set({ profileConflictErrors })
    if (state.audioEvents.some(({ commands }) => commands.some(({ command }) => !command)))
      return 'common:profile.error.talkback'
    return profileConflictErrors.length > 0 ? 'common:profile.error.conflicts' : null
  }

  const findWarnings = (): boolean => {
    const state = get()
    if (!state.id) return false
    const input = { ...state, profileId: state.id, t: i18n.t }
    const profileConflictWarnings = profileWarnings(input, customControlConflicts(state, state.id))
    set({ profileConflictWarnings })
    return profileConflictWarnings.length > 0
  }

  const askForVersion = (newerVersion: UserDeviceProfile): Promise<VersionChoice> => {
    answer?.(null)
    return new Promise((resolve) => {
      answer = (choice) => {
        answer = null
        set({ newerVersion: null })
        resolve(choice)
      }
      set({ newerVersion })
    })
  }

  const updateModel = (): ProfileUpdateModel => {
    const state = get()
    const { originalProfile: original } = state
    return {
      name: state.name,
      description: state.description ?? '',
      profileType: 'Default',
      configuration: {
        ...original?.configuration,
        ...configurationOf(state),
      },
      defaultLocale: state.defaultLocale,
      originatedByProfileId: state.originatedByProfileId,
      platform: original?.platform ?? 'generic',
      interests: original?.interests ?? [],
      ...(state.organizationId && { organizationId: state.organizationId }),
    }
  }

  /** What somebody deleted on another device is saved as a new profile: the edits are here, and wanted. */
  const send = async (id: string | undefined, model: ProfileUpdateModel) => {
    const { profiles } = cloud()
    const updated = id ? await profiles.updateProfile(id, model) : null
    if (updated && updated.resultType !== 'NotFound') return { result: updated, isNew: false }
    return { result: await profiles.createProfile(model), isNew: true }
  }

  const save = async (): Promise<SaveResult> => {
    const failure = findErrors()
    if (failure) {
      alerts().showError(i18n.t(failure))
      return ApiResult.Invalid(i18n.t(failure))
    }
    const hasWarnings = findWarnings()

    const load = loads
    const newer = newest()
    if (newer && !isSameVersion(newer, get().originalProfile)) {
      const choice = await askForVersion(newer)
      if (load !== loads || !choice) return ApiResult.Invalid(i18n.t('common:profile.newerVersion.title'))
      if (choice === 'other') {
        const other = newest() ?? newer
        get().updateProfileState(other)
        set({ hasChanges: false })
        return ApiResult.Ok(other)
      }
    }

    const edit = edits
    set({ isSaving: true })
    const { id } = get()
    const model = updateModel()
    // Another profile may be open by the time that this one's turn comes.
    const { result, isNew } = await profileSaves.run(() =>
      send(id, { ...model, configuration: withStarsOf(newestOf(id), model.configuration) }),
    )
    const isOpen = load === loads
    set({ isSaving: false })
    const { data } = result
    if (result.resultType !== 'Ok' || !data) {
      alerts().showError(i18n.t('common:profile.error.save'))
      return result
    }
    if (isOpen) set({ id: data.id, originalProfile: structuredClone(data), hasChanges: edit !== edits })
    if (hasWarnings) alerts().showWarning(i18n.t('common:profile.savedWithWarnings'))
    else alerts().showSuccess(i18n.t('common:profile.saved'))
    publish(isNew ? 'userProfileAdded' : 'userProfileUpdated', { profile: data })
    return hasWarnings ? { ...result, resultType: 'OkWithWarnings' } : result
  }
  /** One save at a time, or two presses on a new profile would make two. */
  let running: { readonly load: number; readonly result: Promise<SaveResult> } | null = null
  let next: Promise<SaveResult> | null = null
  const start = (): Promise<SaveResult> => {
    const result = save().finally(() => {
      running = null
    })
    running = { load: loads, result }
    return result
  }
  const saveAfter = async ({ load, result }: NonNullable<typeof running>): Promise<SaveResult> => {
    const saved = await result
    next = null
    const isLeft = load !== loads || (get().hasChanges && isSaved(saved))
    return isLeft ? start() : saved
  }

  const edit = (values: Partial<ProfileContent>) => {
    edits++
    set(values)
  }
  const preview = async (
    ask: () => Promise<ApiResult<UserDeviceProfile>>,
  ): Promise<ApiResult<UserDeviceProfile>> => {
    const load = beginLoad()
    set({ isLoading: true })
    const result = await ask()
    if (load !== loads) return result
    set({ isLoading: false })
    if (result.resultType === 'Ok' && result.data) get().updateProfileState(result.data)
    return result
  }

  return {
    ...nothing,

    updateProfileState(profile) {
      beginLoad()
      const content = contentOf(profile)
      set({
        ...content,
        ...withoutFindings,
        isLoaded: true,
        isLoading: false,
        newMacro: null,
        id: profile.id,
        description: profile.description,
        imageUri: profile.imageUrl,
        originatedByProfileId: profile.originatedByProfileId,
        originalProfile: structuredClone(profile),
        isDeprecatedHotkey: content.hotkeys.some(isDeprecatedButton),
      })
    },
    setDefaultProfile(locale) {
      beginLoad()
      const { filter, isPreview, isDefaultBindingsIncluded } = get()
      set({
        ...nothing,
        ...blankContent(locale, isDefaultBindingsIncluded),
        isLoaded: true,
        filter,
        isPreview,
        isDefaultBindingsIncluded,
      })
    },
    discardChanges() {
      const { originalProfile, defaultLocale } = get()
      if (originalProfile) get().updateProfileState(originalProfile)
      else get().setDefaultProfile(defaultLocale)
      set({ hasChanges: false })
    },
    unloadProfile() {
      beginLoad()
      const { isDefaultBindingsIncluded } = get()
      set({ ...nothing, isDefaultBindingsIncluded })
    },

    getClonedProfile: ({ id: _id, ...profile }, originId, name) => ({
      ...structuredClone(profile),
      originatedByProfileId: originId,
      name: name ?? profile.name,
    }),
    getPublicProfileNameIfDuplicate: () => freeName(get().name),
    isDuplicateName: (name) => isTakenName(name, get().id),

    loadPreview: (shareCode) =>
      preview(async () => {
        const result = await cloud().profiles.openSharedProfile(shareCode)
        if (result.resultType !== 'Ok') return result
        const shared = readSharedProfile(result.data)
        if (shared.isAccepted) return ApiResult.Ok(shared.content)
        console.warn(shared.refusal)
        return ApiResult.Invalid(i18n.t('common:profile.previewLoadError'))
      }),
    loadPublicPreview: (profileId) =>
      preview(async () => {
        const profile = await usePublicProfilesStore.getState().getProfile(profileId)
        return profile ? ApiResult.Ok(profile) : ApiResult.NotFound()
      }),
    setIsPreview: (isPreview) => set({ isPreview }),
    resetPreviewStatus: () => set({ isPreview: false }),

    getUserDeviceProfileFromState() {
      const state = get()
      const now = new Date().toISOString()
      const { processOS } = pageValues()
      return {
        id: state.id,
        name: state.name,
        description: state.description,
        profileType: 'Default',
        configuration: configurationOf(state),
        createdDate: now,
        modifiedDate: now,
        defaultLocale: state.defaultLocale,
        interests: state.originalProfile?.interests ?? [],
        ...(processOS !== 'generic' && { platform: processOS }),
      }
    },

    updateName: (name) => edit({ name }),
    updateMacros: (macros) => edit({ macros }),
    updateHotkeys: (hotkeys) => edit({ hotkeys }),
    updateCommandKeyMappings: (commandKeyMappings) => edit({ commandKeyMappings }),
    updateAudioEvents: (audioEvents) => edit({ audioEvents }),
    updateDictationCommands: (dictationCommands) => edit({ dictationCommands }),
    updateAssociatedPrograms: (associatedPrograms) => edit({ associatedPrograms }),
    updateSuggestedGeneratePrompts: (suggestedGeneratePrompts) => edit({ suggestedGeneratePrompts }),
    updateSuggestedRewritePrompts: (suggestedRewritePrompts) => edit({ suggestedRewritePrompts }),
    setOrganizationId: (organizationId) => set({ organizationId }),
    setFilter: (filter) => set({ filter }),
    setNewMacro: (newMacro) => set({ newMacro }),
    setHasChanges(hasChanges) {
      // Pages that keep their edits to themselves until they are saved tell of them only here.
      if (hasChanges) edits++
      set({ hasChanges })
    },
    setIsDeprecatedHotkey: (isDeprecatedHotkey) => set({ isDeprecatedHotkey }),
    setIsDefaultBindingsIncluded: (isDefaultBindingsIncluded) => set({ isDefaultBindingsIncluded }),
    setIsConflictsAcknowledged: (isProfileConflictsAcknowledged) => set({ isProfileConflictsAcknowledged }),

    updateHotkeyFromMacro(command, macro, position, oldCommand) {
      const named = nameButton(get().hotkeys, command, macro, position, oldCommand)
      if (named) edit({ hotkeys: named.hotkeys })
      return named?.localId
    },
    removeHotkeyFromMacro({ hotkeyLocalId }) {
      if (hotkeyLocalId) edit({ hotkeys: get().hotkeys.filter(({ localId }) => localId !== hotkeyLocalId) })
    },
    updateDeprecatedHotkey: (button, macros) => edit(convertButton(get().hotkeys, button, macros)),
    resetKeybindingsToDefault() {
      const { defaultLocale, originalProfile } = get()
      edit({
        commandKeyMappings: getDefaultKeyMapping(defaultLocale, originalProfile?.platform ?? 'generic'),
        unknownKeyMappings: [],
      })
      set({ hasChanges: true })
    },
    resetKeybindingsToEmpty() {
      const commandKeyMappings = get().commandKeyMappings.map((binding) => ({ ...binding, commands: [] }))
      edit({ commandKeyMappings, unknownKeyMappings: [] })
      set({ hasChanges: true })
    },

    saveChanges() {
      if (!running) return start()
      next ??= saveAfter(running)
      return next
    },
    chooseVersion: (choice) => answer?.(choice),
  }
})
