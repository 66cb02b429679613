import { useMemo } from 'react'
import { commandReferencesOf } from './command-references.ts'
import { getFallbackProfile } from './fallback-profile.ts'
import { useProfilesStore } from './profiles-store.ts'

/** Where every command is used already, and what this computer runs without a profile of its own. */
export const useProfileCommands = () => {
  const allProfiles = useProfilesStore((state) => state.allProfiles)
  const references = useMemo(() => commandReferencesOf(allProfiles), [allProfiles])
  return { getAllProfileCommandsMap: () => references, getFallbackProfile }
}
