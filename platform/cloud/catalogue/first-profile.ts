import { hotkeyPrefix } from '#shared/commands'
import type { ProfileUpdateModel } from '#shared/devices'
import type { VoiceLocale } from '#shared/localization'
import { macroFor, typingMacro } from './actions.ts'
import { stableId } from './stable-id.ts'
import { textsFor } from './texts.ts'

/** What a newcomer finds: a few macros that show at once what Norvanta can do, in any program. */
export const firstProfile = (locale: VoiceLocale): ProfileUpdateModel => {
  const texts = textsFor(locale)
  const { first } = texts
  const greeting = typingMacro('sayHello', texts, first.hello)
  const command = hotkeyPrefix + first.button
  const others = ['newLine', 'nextField', 'scrollDown', 'scrollUp', 'pageDown', 'pageUp', 'stopAll'] as const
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
        ...others.map((action) => macroFor(action, texts, 'generic')),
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
