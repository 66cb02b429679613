import { pick, throttle } from 'es-toolkit'
import { useEffect } from 'react'
import { useParams } from 'react-router'
import { keepPart } from '#renderer/begun'
import { useEditProfileStore } from './edit-profile-store.ts'
import type { EditProfileValues } from './editor-state.ts'

/** All that makes up a profile which somebody has changed. */
const edited = [
  'id',
  'name',
  'description',
  'imageUri',
  'defaultLocale',
  'originatedByProfileId',
  'originalProfile',
  'macros',
  'newMacro',
  'hotkeys',
  'isDeprecatedHotkey',
  'commandKeyMappings',
  'unknownKeyMappings',
  'audioEvents',
  'dictationCommands',
  'associatedPrograms',
  'suggestedGeneratePrompts',
  'suggestedRewritePrompts',
] as const satisfies (keyof EditProfileValues)[]

/** App controls may be hundreds. To keep all of them with each letter would hold up who writes. */
const KEPT_EVERY_MS = 1000

/** Calls back at once when changes begin or end: what was saved or discarded mustn't come back. */
const followEdits = (changed: () => void): (() => void) => {
  const changedLater = throttle(changed, KEPT_EVERY_MS, { edges: ['trailing'] })
  const stop = useEditProfileStore.subscribe((now, before) => {
    changedLater()
    if (now.hasChanges !== before.hasChanges) changedLater.flush()
  })
  window.addEventListener('pagehide', changedLater.flush)
  return () => {
    window.removeEventListener('pagehide', changedLater.flush)
    changedLater.flush()
    stop()
  }
}

type Edits = Pick<EditProfileValues, (typeof edited)[number]>

/** Keeps what somebody changes in the profile of the route, until they save or discard it. */
export const useKeptEdits = (): void => {
  const { profileId, organizationId = '' } = useParams()
  /** A new profile has one once it was saved, also on the page on which it was made. */
  const savedId = useEditProfileStore((state) => state.id)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the editor may hold another profile by now than it did when this was drawn
  useEffect(() => {
    const { getState, setState } = useEditProfileStore
    const id = profileId ?? getState().id
    return keepPart<Edits>({
      place: `app controls ${id ?? organizationId}`,
      read() {
        const state = getState()
        return state.hasChanges && !state.isPreview && state.id === id ? pick(state, edited) : null
      },
      restore(edits) {
        const state = getState()
        // A copy that was just made is wanted now.
        const isCopy = !state.id && state.originalProfile !== undefined
        if (!state.hasChanges && !isCopy) setState({ ...edits, isLoaded: true, hasChanges: true })
      },
      follow: followEdits,
    })
  }, [profileId, organizationId, savedId])
}
