import type { ApiResult } from '#shared/cloud'
import type { MacroCommand, ProfileHotkey, UserDeviceProfile } from '#shared/devices'
import type { EditedMacro, ProfileConflictGroup, ProfileContent } from './records.ts'

export type SaveResult = ApiResult<UserDeviceProfile, ApiResult['resultType'] | 'OkWithWarnings'>
export const isSaved = ({ resultType }: SaveResult): boolean =>
  resultType === 'Ok' || resultType === 'OkWithWarnings'

/** Which version of a profile stays when two devices changed it; null when somebody closes the question. */
export type VersionChoice = 'own' | 'other' | null

export interface EditProfileValues extends ProfileContent {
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
