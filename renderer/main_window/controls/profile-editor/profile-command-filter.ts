import { useMemo } from 'react'
import type { CommandType } from '#shared/commands'
import type { KeybindingViewModel, ProfileHotkey } from '#shared/devices'
import type { EditedMacro, ProfileContent } from './records.ts'

interface Filter {
  profile: Pick<ProfileContent, 'macros' | 'commandKeyMappings' | 'hotkeys'> | null | undefined
  filter: string
  selectedCommandType?: CommandType | undefined
}

interface Filtered {
  /** Missing without a profile. */
  filteredMacros?: readonly EditedMacro[]
  filteredKeybinds: readonly KeybindingViewModel[]
  filteredHotkeys: readonly ProfileHotkey[]
}

/** The commands of a profile that have to do with a text and, where it plays a part, with a kind of input. */
export const useProfileCommandFilter = ({ profile, filter, selectedCommandType }: Filter): Filtered => {
  const { macros, commandKeyMappings, hotkeys } = profile ?? {}
  return useMemo(() => {
    const text = filter.trim().toLowerCase()
    const holds = (name: string | null | undefined) => name?.toLowerCase().includes(text) ?? false
    const isMeant = ({ commands }: Pick<EditedMacro, 'commands'>) =>
      commands.some(
        ({ command, commandType }) =>
          (!selectedCommandType || commandType === selectedCommandType) && holds(command),
      )
    return {
      filteredMacros: macros?.filter((macro) => !text || holds(macro.name) || isMeant(macro)),
      filteredKeybinds: commandKeyMappings?.filter(isMeant) ?? [],
      filteredHotkeys:
        hotkeys?.filter(({ command, displayName }) => !text || holds(command) || holds(displayName)) ?? [],
    }
  }, [macros, commandKeyMappings, hotkeys, filter, selectedCommandType])
}
