import { hotkeyPrefix } from '#shared/commands'
import type { DevicePlatform, ProfileUpdateModel } from '#shared/devices'
import type { VoiceLocale } from '#shared/localization'
import { macroFor, typingMacro } from './actions.ts'
import { stableId } from './stable-id.ts'
import { textsFor } from './texts.ts'

const others = [
  'newLine',
  'nextField',
  'scrollDown',
  'scrollUp',
  'pageDown',
  'pageUp',
  'deleteWord',
  'escape',
  'arrowUp',
  'arrowDown',
  'arrowLeft',
  'arrowRight',
  'copy',
  'paste',
  'undo',
  'switchWindow',
  'stopAll',
] as const

/** What a newcomer finds: a few macros that show at once what Norvanta can do, in any program of their system. */
export const firstProfile = (
  locale: VoiceLocale,
  platform: DevicePlatform = 'generic',
): ProfileUpdateModel => {
  const texts = textsFor(locale)
  const { first } = texts
  const greeting = typingMacro('sayHello', texts, first.hello)
  const command = hotkeyPrefix + first.button
  return {
    name: first.name,
    description: first.description,
    profileType: 'Default',
    defaultLocale: locale,
    platform: 'generic',
    interests: [],
    configuration: {
      macros: [
        { ...greeting, commands: [...greeting.commands, command], isFavorite: true },
        typingMacro('thankYou', texts, first.thanks),
        ...others.map((action) => macroFor(action, texts, platform)),
        macroFor('click', texts, platform, ['smile']),
      ],
      commandKeyMappings: [],
      audioEvents: [{ commands: [first.question], outputSpeech: first.answer }],
      dictationCommands: [first.dictation],
      hotkeys: [
        {
          command,
          displayName: first.button,
          localId: stableId('hotkey', command),
          macroLocalId: greeting.id,
        },
      ],
      associatedPrograms: [],
      suggestedGeneratePrompts: [],
      suggestedRewritePrompts: [],
    },
  }
}
