import { create } from 'zustand'
import { usePublicProfilesStore } from '#renderer/controls/profiles'
import { pageValues } from '#renderer/messaging'
import { cloud } from '#renderer/session'
import { ApiResult } from '#shared/cloud'
import { getDefaultKeyMapping, type UserDeviceProfile } from '#shared/devices'
import { DefaultVoiceLocale, i18n } from '#shared/localization'
import { readSharedProfile } from '#shared/remote-control'
import { blankContent, configurationOf, contentOf, isDeprecatedButton } from './content.ts'
import type { EditProfileState, EditProfileValues } from './editor-state.ts'
import { convertButton, nameButton } from './hotkeys.ts'
import { freeName, isTakenName } from './names.ts'
import type { ProfileContent } from './records.ts'
import { createSaves } from './save-profile.ts'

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
  let edits = 0
  let loads = 0
  const { saveChanges, chooseVersion } = createSaves({ get, set, edits: () => edits, loads: () => loads })

  const beginLoad = (): number => {
    chooseVersion(null)
    return ++loads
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
      const { filter, isPreview, isDefaultBindingsIncluded, organizationId } = get()
      set({
        ...nothing,
        ...blankContent(locale, isDefaultBindingsIncluded),
        isLoaded: true,
        filter,
        isPreview,
        isDefaultBindingsIncluded,
        organizationId,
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
      const { isDefaultBindingsIncluded, organizationId } = get()
      set({ ...nothing, isDefaultBindingsIncluded, organizationId })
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

    saveChanges,
    chooseVersion,
  }
})
