import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { type EditedAudioEvent, type EditedMacro, macroNameOf } from '#renderer/controls/profile-editor'
import { Icon } from '#renderer/design-system/icons'
import { ColumnList } from '#renderer/design-system/lists'
import { getCommandDisplayName, getMacroForHotkey, hotkeyPrefix } from '#shared/commands'
import type { KeybindingViewModel, ProfileHotkey } from '#shared/devices'
import type { Translate } from '#shared/localization'
import type { IconName } from '#shared/theme'
import { ListingSheet, TwoColumns } from './two-columns.tsx'

const Light = styled.em`
  font-weight: 300;
`

const Capitalized = styled.span`
  text-transform: capitalize;
`

const Programs = styled(ColumnList)`
  gap: 0.5rem;
  padding-top: 0.5rem;

  li {
    display: flex;
    align-items: center;
    gap: 0.5rem;
    min-height: 2rem;
    overflow-wrap: anywhere;
  }
`

/** The texts of one table. */
const useTexts = (table: string, showDescription: boolean) => {
  const { t } = useTranslation()
  const text = (name: string) => t(`common:profileTables.${table}.${name}`)
  return {
    t,
    texts: {
      title: text('title'),
      description: showDescription ? text('description') : undefined,
      emptyText: text('empty'),
    },
    headsOf: () => [text('when'), text('then')] as const,
  }
}

interface TableProps {
  showDescription?: boolean
}

interface DictationTableProps extends TableProps {
  dictationCommands: readonly string[]
}

export const DictationTable = ({ dictationCommands, showDescription = true }: DictationTableProps) => {
  const { t, texts, headsOf } = useTexts('dictation', showDescription)
  return (
    <TwoColumns
      {...texts}
      heads={headsOf()}
      isEmpty={dictationCommands.length === 0}
      rows={dictationCommands.map((input) => ({
        type: 'dictation',
        input,
        result: <Light>{t('common:profileTables.dictation.type')}</Light>,
        icon: 'keyboard',
      }))}
    />
  )
}

/** The buttons with the names that their macros have now. The ones that they carry may be old, or made up. */
export const withMacroNames = (
  hotkeys: readonly ProfileHotkey[],
  macros: readonly EditedMacro[],
  t: Translate,
): ProfileHotkey[] =>
  hotkeys.map((hotkey) => {
    const macro = getMacroForHotkey(hotkey, macros)?.m
    return macro ? { ...hotkey, macroName: macroNameOf(macro, t) } : hotkey
  })

interface HotkeysTableProps extends TableProps {
  hotkeys: readonly ProfileHotkey[]
}

const plainCommand = (command: string) =>
  command.startsWith(hotkeyPrefix) ? command.slice(hotkeyPrefix.length) : command

export const HotkeysTable = ({ hotkeys, showDescription = true }: HotkeysTableProps) => {
  const { texts, headsOf } = useTexts('hotkeys', showDescription)
  return (
    <TwoColumns
      {...texts}
      heads={headsOf()}
      isEmpty={hotkeys.length === 0}
      rows={hotkeys.map(({ displayName, command, macroName }) => ({
        type: 'hotkey',
        input: displayName || plainCommand(command),
        result: macroName || <Capitalized>{plainCommand(command)}</Capitalized>,
        icon: 'logo',
      }))}
    />
  )
}

interface KeyBindingsTableProps extends TableProps {
  commandKeyMappings: readonly KeybindingViewModel[]
}

export const KeyBindingsTable = ({ commandKeyMappings, showDescription = true }: KeyBindingsTableProps) => {
  const { t, texts, headsOf } = useTexts('keys', showDescription)
  return (
    <TwoColumns
      {...texts}
      heads={headsOf()}
      isEmpty={commandKeyMappings.length === 0}
      rows={commandKeyMappings.flatMap(({ commands, displayName, icon }) =>
        commands.map(({ command, commandType }) => ({
          type: commandType,
          input: getCommandDisplayName(command, t),
          result: displayName,
          icon: icon as IconName,
        })),
      )}
    />
  )
}

interface TalkbackTableProps extends TableProps {
  audioEvents: readonly EditedAudioEvent[]
}

export const TalkbackTable = ({ audioEvents, showDescription = true }: TalkbackTableProps) => {
  const { t, texts, headsOf } = useTexts('talkback', showDescription)
  return (
    <TwoColumns
      {...texts}
      heads={headsOf()}
      isEmpty={audioEvents.length === 0}
      rows={audioEvents.flatMap(({ commands, outputSpeech }) =>
        commands.map(({ command, commandType }) => ({
          type: commandType,
          input: getCommandDisplayName(command, t),
          result: outputSpeech,
          icon: 'speaker' as const,
        })),
      )}
    />
  )
}

interface AssociatedProgramsTableProps extends TableProps {
  programNames: readonly string[]
  profileName: string
}

export const AssociatedProgramsTable = ({
  programNames,
  profileName,
  showDescription = true,
}: AssociatedProgramsTableProps) => {
  const { t, texts } = useTexts('programs', showDescription)
  const names = programNames.filter(Boolean)
  return (
    <ListingSheet {...texts} isEmpty={names.length === 0}>
      <p>{t('common:profileTables.programs.switch', { profileName })}</p>
      <Programs>
        {names.map((name) => (
          <li key={name}>
            <Icon name="virtualApps" size={28} ariaLabel={texts.title} />
            {name}
          </li>
        ))}
      </Programs>
    </ListingSheet>
  )
}
