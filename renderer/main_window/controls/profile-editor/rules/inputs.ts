import { getCommandDisplayName } from '#shared/commands'
import type { MacroCommand } from '#shared/devices'
import type { Translate } from '#shared/localization'
import { editorRoute, keyBindingsRoute, talkbackRoute } from '../editor-routes.ts'
import type { ConflictIndicator, RuleInput } from '../records.ts'
import { getConflictDisplayString, macroNameOf } from './display.ts'

type MacroInput = Pick<RuleInput, 'macros' | 'profileId' | 't'>
type KeybindingInput = Pick<RuleInput, 'commandKeyMappings' | 'profileId' | 't'>
type TalkbackInput = Pick<RuleInput, 'audioEvents' | 'profileId' | 't'>
type Dictation = Pick<RuleInput, 'dictationCommands'>

/** The element that shows a spoken answer on its page. */
export const talkbackElementId = (position: number): string => `talkback_${position}`

/** One input of a macro or a key binding, as the rules compare them. */
interface InputEntry {
  command: string
  type: string
  /** The macro or key that it belongs to, and where that is found. */
  name: string
  id: string
  pageLink: string
}

const entryOf = ({ command, commandType }: MacroCommand, place: Omit<InputEntry, 'command' | 'type'>) => ({
  command,
  type: commandType,
  ...place,
})

const macroEntries = ({ macros, profileId, t }: MacroInput): InputEntry[] =>
  macros.flatMap((macro) =>
    macro.commands.map((input) =>
      entryOf(input, {
        name: macroNameOf(macro, t, input.command),
        id: macro.id,
        pageLink: editorRoute(profileId),
      }),
    ),
  )

const keybindingEntries = ({ commandKeyMappings, profileId }: KeybindingInput): InputEntry[] =>
  commandKeyMappings.flatMap(({ key, displayName, commands }) =>
    commands.map((input) =>
      entryOf(input, { name: displayName, id: key, pageLink: keyBindingsRoute(profileId) }),
    ),
  )

/** Answers without words are never spoken, and no page shows them. */
const talkbackEntries = ({ audioEvents, profileId }: TalkbackInput): InputEntry[] =>
  audioEvents.flatMap(({ outputSpeech, commands }, position) =>
    outputSpeech
      ? commands.map((input) =>
          entryOf(input, {
            name: outputSpeech,
            id: talkbackElementId(position),
            pageLink: talkbackRoute(profileId),
          }),
        )
      : [],
  )

const finding = (
  key: string,
  { name, id, pageLink, type }: InputEntry,
  shown: string,
  t: Translate,
): ConflictIndicator => ({
  key,
  scrollID: id,
  pageLink,
  displayString: getConflictDisplayString(name, shown, type, t),
})

const emptyInputs = (key: string, entries: readonly InputEntry[], t: Translate) =>
  entries.filter(({ command }) => !command).map((entry) => finding(key, entry, t('common:noName'), t))

export const getEmptyMacroCommands = (input: MacroInput): ConflictIndicator[] =>
  emptyInputs('EmptyMacroInputs', macroEntries(input), input.t)

export const getEmptyKeybindingCommands = (input: KeybindingInput): ConflictIndicator[] =>
  emptyInputs('EmptyKeybindingInputs', keybindingEntries(input), input.t)

export const getEmptyTalkbackCommands = (input: TalkbackInput): ConflictIndicator[] =>
  emptyInputs('EmptyTalkbackInputs', talkbackEntries(input), input.t)

/** Inputs that people couldn't tell apart, group by group. */
const getDuplicateCommands = (
  entries: readonly InputEntry[],
  key: string,
  t: Translate,
): ConflictIndicator[] => {
  const groups = new Map<string, { shown: string; entries: InputEntry[] }>()
  for (const entry of entries) {
    if (!entry.command) continue
    const display = getCommandDisplayName(entry.command, t)
    const shown = entry.type === 'voice' ? display.toLowerCase() : display
    const group = groups.get(`${entry.type} ${shown}`) ?? { shown, entries: [] }
    group.entries.push(entry)
    groups.set(`${entry.type} ${shown}`, group)
  }
  return [...groups.values()]
    .filter((group) => group.entries.length > 1)
    .flatMap((group) => group.entries.map((entry) => finding(key, entry, group.shown, t)))
}

export const getDuplicateMacroCommands = (input: MacroInput): ConflictIndicator[] =>
  getDuplicateCommands(macroEntries(input), 'DuplicateMacroInputCommands', input.t)

export const getDuplicateKeybindingCommands = (input: KeybindingInput): ConflictIndicator[] =>
  getDuplicateCommands(keybindingEntries(input), 'DuplicateKeybindingInputCommands', input.t)

const startDictation = (
  key: string,
  entries: readonly InputEntry[],
  { dictationCommands }: Dictation,
  t: Translate,
) => {
  const keywords = new Set(dictationCommands.filter(Boolean).map((keyword) => keyword.toLowerCase()))
  return entries
    .filter(({ command, type }) => type === 'voice' && keywords.has(command.toLowerCase()))
    .map((entry) => finding(key, entry, entry.command, t))
}

export const getConflictingMacroVoiceCommandsWithDictation = (
  input: MacroInput & Dictation,
): ConflictIndicator[] =>
  startDictation('MacroVoiceCommandWithDictation', macroEntries(input), input, input.t)

export const getConflictingKeybindingsVoiceCommandsWithDictation = (
  input: KeybindingInput & Dictation,
): ConflictIndicator[] =>
  startDictation('KeybindingVoiceCommandWithDictation', keybindingEntries(input), input, input.t)
