import { useAlertsStore } from '#renderer/alerts'
import { profileSaves, useProfilesStore } from '#renderer/controls/profiles'
import { cloud, isLater, useCurrentUserStore } from '#renderer/session'
import { ApiResult } from '#shared/cloud'
import type { ProfileUpdateModel, UserDeviceProfile } from '#shared/devices'
import { publish } from '#shared/events'
import { createUUID } from '#shared/lib'
import { i18n } from '#shared/localization'
import { asHeard, configurationOf } from './content.ts'
import {
  type EditProfileState,
  type EditProfileValues,
  isSaved,
  type SaveResult,
  type VersionChoice,
} from './editor-state.ts'
import { nameErrors } from './names.ts'
import { customControlConflicts } from './rules/custom-control-conflicts.ts'
import { profileErrors, profileWarnings } from './rules/groups.ts'
import { getEmptyTalkbackCommands } from './rules/inputs.ts'
import { isSameVersion, withStarsOf } from './versions.ts'

interface Editor {
  get(): EditProfileState
  set(values: Partial<EditProfileValues>): void
  /** Rises with every edit, so that a save knows whether it has everything. */
  edits(): number
  /** Rises with every profile that is loaded: what was asked for another one comes too late. */
  loads(): number
}

const newestOf = (id: string | undefined) =>
  id ? useProfilesStore.getState().profiles.find((profile) => profile.id === id) : undefined

const updateModelOf = (state: EditProfileState): ProfileUpdateModel => {
  const { originalProfile: original } = state
  // What an organization has stays there, whichever page it is changed on. A copy belongs to whoever makes it.
  const organizationId = state.organizationId ?? (state.id && original?.organizationId)
  return {
    name: state.name,
    description: state.description ?? '',
    profileType: 'Default',
    configuration: { ...original?.configuration, ...configurationOf(asHeard(state)) },
    defaultLocale: state.defaultLocale,
    originatedByProfileId: state.originatedByProfileId,
    platform: original?.platform ?? 'generic',
    interests: original?.interests ?? [],
    ...(organizationId && { organizationId }),
  }
}

/** Sends the profile. One that was deleted on another device is saved anew: the edits are here, and wanted. */
const send = async (id: string | undefined, newId: string, model: ProfileUpdateModel) => {
  const { profiles } = cloud()
  const updated = id ? await profiles.updateProfile(id, model) : null
  return updated && updated.resultType !== 'NotFound'
    ? updated
    : profiles.createProfile({ ...model, id: newId })
}

/** Saves what the editor holds, and sees to it that nobody's work is lost on the way. */
export const createSaves = ({ get, set, edits, loads }: Editor) => {
  const alerts = () => useAlertsStore.getState()
  let answer: ((choice: VersionChoice) => void) | null = null
  /** As what the editor's profile is made. An answer that gets lost has the same request go out again. */
  let made = { load: loads(), id: createUUID() }
  const newId = (): string => {
    if (made.load !== loads()) made = { load: loads(), id: createUUID() }
    return made.id
  }

  /** The hub may tell of a profile whose answer got lost. Its name would pass for that of another one. */
  const takeMade = () => {
    const known = get().id ? undefined : newestOf(newId())
    if (known) set({ id: known.id, originalProfile: structuredClone(known) })
  }

  const findErrors = (): string | null => {
    const state = asHeard(get())
    const input = { ...state, profileId: state.id, t: i18n.t }
    const profileConflictErrors = [...nameErrors(state.name, state.id, i18n.t), ...profileErrors(input)]
    set({ profileConflictErrors })
    if (getEmptyTalkbackCommands(input).length > 0) return 'common:profile.error.talkback'
    return profileConflictErrors.length > 0 ? 'common:profile.error.conflicts' : null
  }

  const findWarnings = (): boolean => {
    const state = asHeard(get())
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

  /** Finds a version that another device has saved since the editor's profile was loaded or saved. */
  const unseenVersion = (seen = get().originalProfile) => {
    const other = newestOf(get().id)
    return isSameVersion(other, seen) || isSameVersion(other, get().originalProfile) ? undefined : other
  }
  /** Lets people choose, again when yet another version comes meanwhile. */
  const settleVersions = async (): Promise<VersionChoice> => {
    for (let other = unseenVersion(); other; other = unseenVersion(other)) {
      const load = loads()
      const choice = await askForVersion(other)
      if (load !== loads()) return null
      if (choice !== 'own') return choice
    }
    return 'own'
  }

  /** Whether another device may have saved the profile without this window knowing, whose save would undo that. */
  const mayHaveMissed = () => Boolean(get().id) && !useCurrentUserStore.getState().signalRConnected

  const saveOnTopOfNews = async (): Promise<SaveResult> => {
    const load = loads()
    set({ isSaving: true })
    const { resultType, errors } = await useProfilesStore.getState().getProfiles()
    set({ isSaving: false })
    if (resultType === 'Ok' && load === loads()) return save(true)
    const failure = i18n.t('common:profile.error.save')
    alerts().showError(failure)
    return resultType === 'Ok' ? ApiResult.Invalid(failure) : { resultType, errors }
  }

  const save = async (isInformed = !mayHaveMissed()): Promise<SaveResult> => {
    takeMade()
    const failure = findErrors()
    if (failure) {
      alerts().showError(i18n.t(failure))
      return ApiResult.Invalid(i18n.t(failure))
    }
    if (!isInformed) return saveOnTopOfNews()
    const hasWarnings = findWarnings()

    // What is typed from here on belongs to the next save, so nothing may wait without need.
    const choice = unseenVersion() ? await settleVersions() : 'own'
    if (!choice) return ApiResult.Invalid(i18n.t('common:profile.newerVersion.title'))
    const { id, originalProfile } = get()
    const known = newestOf(id)
    if (choice === 'other' && known) {
      get().updateProfileState(known)
      set({ hasChanges: false })
      // Unless the account took this computer's version after it, it has that one already.
      if (!isLater(originalProfile, known)) return ApiResult.Ok(known)
    }

    const [load, edit, idIfNew] = [loads(), edits(), newId()]
    set({ isSaving: true })
    const model = updateModelOf(get())
    // Another profile may be open by the time that this one's turn comes.
    const result = await profileSaves.run(() => {
      const configuration = withStarsOf(newestOf(id), model.configuration)
      return send(id, idIfNew, { ...model, configuration })
    })
    set({ isSaving: false })
    const isOpen = load === loads()
    const { data } = result
    if (result.resultType !== 'Ok' || !data) {
      alerts().showError(i18n.t('common:profile.error.save'))
      return result
    }
    const other = newestOf(data.id)
    if (isOpen) {
      set({ id: data.id, originalProfile: structuredClone(data), hasChanges: edit !== edits() })
      // Another device saved at the same time, and the account has only one of the two.
      if (other && !isSameVersion(other, known) && !isSameVersion(other, data)) {
        set({ hasChanges: true })
        return save()
      }
    }
    if (hasWarnings) alerts().showWarning(i18n.t('common:profile.savedWithWarnings'))
    else alerts().showSuccess(i18n.t('common:profile.saved'))
    publish(other ? 'userProfileUpdated' : 'userProfileAdded', { profile: data })
    return hasWarnings ? { ...result, resultType: 'OkWithWarnings' } : result
  }

  /** One save at a time, or two presses on a new profile would make two. */
  let running: { readonly load: number; readonly result: Promise<SaveResult> } | null = null
  let next: Promise<SaveResult> | null = null
  const start = (): Promise<SaveResult> => {
    const result = save().finally(() => {
      running = null
    })
    running = { load: loads(), result }
    return result
  }
  const saveAfter = async ({ load, result }: NonNullable<typeof running>): Promise<SaveResult> => {
    const saved = await result
    next = null
    const isLeft = load !== loads() || (get().hasChanges && isSaved(saved))
    return isLeft ? start() : saved
  }

  return {
    saveChanges(): Promise<SaveResult> {
      if (!running) return start()
      next ??= saveAfter(running)
      return next
    },
    chooseVersion: (choice: VersionChoice) => answer?.(choice),
  }
}
