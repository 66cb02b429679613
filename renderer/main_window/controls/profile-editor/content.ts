import { GetCommandType, hotkeyPrefix } from '#shared/commands'
import {
  getDefaultKeyMapping,
  KeybindingViewModelFromModel,
  type MacroCommand,
  type ProfileConfiguration,
  type ProfileHotkey,
  type UserDeviceProfile,
} from '#shared/devices'
import { createUUID } from '#shared/lib'
import {
  DefaultVoiceLocale,
  getDefaultDictationCommands,
  getSupportedLocale,
  i18n,
  type VoiceLocale,
} from '#shared/localization'
import { getAggregateKeybindings, keybindsFromDisplayModel } from './key-bindings.ts'
import type { EditedMacro, ProfileContent } from './records.ts'

const inputOf = (command: string): MacroCommand => ({ command, commandType: GetCommandType(command) })
const textOf = ({ command }: MacroCommand) => command

export const voiceLocaleOf = (locale: string | null | undefined): VoiceLocale =>
  getSupportedLocale(locale, 'voice') ?? DefaultVoiceLocale

export const isDeprecatedButton = ({ command }: ProfileHotkey): boolean => !command.startsWith(hotkeyPrefix)

/** A button with its own id, and with that of the macro that it runs. */
const linkedButton = (button: ProfileHotkey, macros: readonly EditedMacro[]) => ({
  ...button,
  localId: button.localId || createUUID(),
  macroLocalId:
    button.macroLocalId ||
    macros.find(({ commands }) => commands.some(({ command }) => command === button.command))?.id,
  ...(isDeprecatedButton(button) &&
    !button.macroName && { macroName: i18n.t('common:profile.deprecatedHotkey') }),
})

/** A profile in the form in which it is edited. */
export const contentOf = ({
  name,
  defaultLocale,
  platform,
  ...profile
}: UserDeviceProfile): ProfileContent => {
  const configuration: ProfileConfiguration = profile.configuration ?? { macros: [] }
  const locale = voiceLocaleOf(defaultLocale)
  const macros = (configuration.macros ?? []).map((macro) => ({
    ...macro,
    id: macro.id || createUUID(),
    commands: macro.commands.map(inputOf),
  }))
  const hotkeys = (configuration.hotkeys ?? []).map((button) => linkedButton(button, macros))
  const buttonOf = (command: string) => hotkeys.find((button) => button.command === command)
  const bindings = configuration.commandKeyMappings ?? []
  const keys = getDefaultKeyMapping(locale, platform ?? 'generic')
  return {
    name,
    defaultLocale: locale,
    macros: macros.map((macro) => ({
      ...macro,
      // Without the link a button would outlast the input that names it.
      commands: macro.commands.map((input) => {
        const hotkeyLocalId = input.commandType === 'hotkey' && buttonOf(input.command)?.localId
        return hotkeyLocalId ? { ...input, hotkeyLocalId } : input
      }),
    })),
    hotkeys,
    commandKeyMappings: getAggregateKeybindings(
      keys,
      bindings.map((binding) =>
        KeybindingViewModelFromModel(binding, locale, undefined, platform ?? undefined),
      ),
    ),
    unknownKeyMappings: bindings.filter(({ key }) => !keys.some((known) => known.key === key)),
    audioEvents: (configuration.audioEvents ?? []).map((event) => ({
      ...event,
      commands: event.commands.map(inputOf),
    })),
    dictationCommands: configuration.dictationCommands ?? getDefaultDictationCommands(locale),
    associatedPrograms: configuration.associatedPrograms ?? [],
    suggestedGeneratePrompts: configuration.suggestedGeneratePrompts ?? [],
    suggestedRewritePrompts: configuration.suggestedRewritePrompts ?? [],
  }
}

export const blankContent = (locale: string, isDefaultBindingsIncluded: boolean): ProfileContent => {
  const defaultLocale = voiceLocaleOf(locale)
  const keys = getDefaultKeyMapping(defaultLocale)
  return {
    name: '',
    defaultLocale,
    macros: [],
    hotkeys: [],
    commandKeyMappings: isDefaultBindingsIncluded ? keys : getAggregateKeybindings(keys, null),
    unknownKeyMappings: [],
    audioEvents: [],
    dictationCommands: getDefaultDictationCommands(defaultLocale),
    associatedPrograms: [],
    suggestedGeneratePrompts: [],
    suggestedRewritePrompts: [],
  }
}

const heardText = (input: MacroCommand): MacroCommand =>
  input.commandType === 'voice' ? { ...input, command: input.command.trim() } : input
const withHeardTexts = <Item extends { readonly commands: readonly MacroCommand[] }>(
  items: readonly Item[],
) => items.map((item) => ({ ...item, commands: item.commands.map(heardText) }))

/**
 * The phrases as they are listened for. Nobody hears the blanks around them, and with these a phrase would
 * pass for another one than its equal, of which only one ever runs.
 */
export const asHeard = <Content extends ProfileContent>(content: Content): Content => ({
  ...content,
  macros: withHeardTexts(content.macros),
  commandKeyMappings: withHeardTexts(content.commandKeyMappings),
})

/** Back to the form in which profiles are stored. */
export const configurationOf = (content: ProfileContent): ProfileConfiguration => ({
  macros: content.macros.map((macro) => ({ ...macro, commands: macro.commands.map(textOf) })),
  commandKeyMappings: [
    ...keybindsFromDisplayModel(content.commandKeyMappings),
    ...content.unknownKeyMappings,
  ],
  audioEvents: content.audioEvents.map((event) => ({ ...event, commands: event.commands.map(textOf) })),
  dictationCommands: [...content.dictationCommands],
  hotkeys: [...content.hotkeys],
  associatedPrograms: [...content.associatedPrograms],
  suggestedGeneratePrompts: [...content.suggestedGeneratePrompts],
  suggestedRewritePrompts: [...content.suggestedRewritePrompts],
})
