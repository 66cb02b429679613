import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { MacroList } from '#renderer/controls/macros'
import { macroNameOf, useEditProfileStore } from '#renderer/controls/profile-editor'
import {
  AssociatedProgramsTable,
  DictationTable,
  HotkeysTable,
  KeyBindingsTable,
  TalkbackTable,
  withMacroNames,
} from '#renderer/controls/profile-tables'
import { SearchInput } from '#renderer/design-system/search'
import { useVisitState } from '#renderer/navigation'
import type { MacroCommand } from '#shared/devices'

interface ProfilePreviewProps {
  /** Somebody else made these: every step is there to read, without opening anything. */
  isFromStranger: boolean
}

/** All that the profile in the editor would do, to read and to search. */
export const ProfilePreview = ({ isFromStranger }: ProfilePreviewProps) => {
  const { t } = useTranslation()
  const [text, setText] = useVisitState('search', '')
  const { name, macros, hotkeys, audioEvents, dictationCommands, commandKeyMappings, associatedPrograms } =
    useEditProfileStore()
  const found = useMemo(() => {
    const wanted = text.trim().toLowerCase()
    const holds = (...fields: (string | null | undefined)[]) =>
      fields.some((field) => field?.toLowerCase().includes(wanted))
    const inputs = (commands: readonly MacroCommand[]) => commands.map(({ command }) => command)
    return {
      macros: macros.filter((macro) =>
        holds(...inputs(macro.commands), macro.name || t('common:noName'), macroNameOf(macro, t)),
      ),
      hotkeys: hotkeys.filter(({ command, displayName }) => holds(command, displayName)),
      audioEvents: audioEvents.filter(({ commands, outputSpeech }) =>
        holds(...inputs(commands), outputSpeech),
      ),
      dictationCommands: dictationCommands.filter((phrase) => holds(phrase)),
      commandKeyMappings: commandKeyMappings.filter(({ commands, displayName }) =>
        holds(...inputs(commands), displayName),
      ),
    }
  }, [text, macros, hotkeys, audioEvents, dictationCommands, commandKeyMappings, t])
  return (
    <>
      <SearchInput
        value={text}
        onChange={({ target }) => setText(target.value)}
        onClear={() => setText('')}
      />
      {macros.length > 0 && <MacroList macros={found.macros} search={text} startExpanded={isFromStranger} />}
      {hotkeys.length > 0 && <HotkeysTable hotkeys={withMacroNames(found.hotkeys, macros, t)} />}
      {audioEvents.length > 0 && <TalkbackTable audioEvents={found.audioEvents} />}
      {dictationCommands.length > 0 && <DictationTable dictationCommands={found.dictationCommands} />}
      {commandKeyMappings.some(({ commands }) => commands.length > 0) && (
        <KeyBindingsTable commandKeyMappings={found.commandKeyMappings} />
      )}
      {associatedPrograms.length > 0 && (
        <AssociatedProgramsTable programNames={associatedPrograms} profileName={name} />
      )}
    </>
  )
}
