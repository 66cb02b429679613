import { useProfilesStore } from '#renderer/controls/profiles'
import { PROFILE_NAME_INPUT_ID } from '#renderer/navigation'
import type { Translate } from '#shared/localization'
import { editorRoute } from './editor-routes.ts'
import type { ProfileConflictGroup } from './records.ts'

const spoken = (name: string) => name.trim().toLowerCase()

/** Profiles are chosen by saying their names, so letter case tells no two apart. */
export const isTakenName = (name: string, ownId: string | undefined): boolean => {
  const { profiles } = useProfilesStore.getState()
  const group = profiles.find(({ id }) => id === ownId)?.deviceProfileGroupId
  return profiles.some(
    (profile) =>
      profile.id !== ownId &&
      spoken(profile.name) === spoken(name) &&
      // Its variants for other languages may be called the same.
      !(group && profile.deviceProfileGroupId === group),
  )
}

/** The name, with a number after it when another profile has it. */
export const freeName = (name: string): string => {
  let free = name
  for (let number = 2; isTakenName(free, undefined); number++) free = `${name} ${number}`
  return free
}

/** What is wrong with the name, as the key of its text without "Description"; null for a good one. */
const problemOf = (name: string, ownId: string | undefined): 'emptyName' | 'duplicateName' | null => {
  if (!name) return 'emptyName'
  return isTakenName(name, ownId) ? 'duplicateName' : null
}

/** The message to show beside the name; "" for a good one. */
export const profileNameMessage = (name: string, ownId: string | undefined, t: Translate): string => {
  const problem = problemOf(name, ownId)
  return problem ? t(`common:profile.conflictIndicators.${problem}Description`) : ''
}

export const nameErrors = (name: string, ownId: string | undefined, t: Translate): ProfileConflictGroup[] => {
  const problem = problemOf(name, ownId)
  if (!problem) return []
  const item = {
    key: 'ProfileNameConflict',
    scrollID: PROFILE_NAME_INPUT_ID,
    displayString: t(`common:profile.conflictIndicators.${problem}`),
    pageLink: editorRoute(ownId),
  }
  return [
    {
      title: t('common:profile.conflictIndicators.name'),
      subtitle: profileNameMessage(name, ownId, t),
      items: [item],
    },
  ]
}
