import { z } from 'zod'
import { getDefaultKeyMapping, type UserDeviceProfile } from '#shared/devices'
import { createUUID } from '#shared/lib'
import { DefaultVoiceLocale, getSupportedLocale, type VoiceLocale } from '#shared/localization'
import { type RemoteMessage, readArguments } from './read.ts'
import { name, names, optional, phrase, remoteMacro } from './schemas.ts'

const MAX_ENTRIES = 1000
const entries = <Schema extends z.ZodType>(schema: Schema) => optional(z.array(schema).max(MAX_ENTRIES))

const sharedProfile = z.object({
  name: name.min(1),
  description: optional(phrase),
  platform: optional(z.enum(['generic', 'Windows', 'MacOS'])),
  defaultLocale: optional(
    name.transform((locale): VoiceLocale => getSupportedLocale(locale, 'voice') ?? DefaultVoiceLocale),
  ),
  interests: optional(names),
  originatedByProfileId: optional(name),
  configuration: z.object({
    macros: z.array(remoteMacro).max(MAX_ENTRIES),
    commandKeyMappings: entries(z.object({ key: name, commands: names })),
    audioEvents: entries(z.object({ commands: names, outputSpeech: phrase })),
    dictationCommands: entries(name),
    hotkeys: entries(
      z.object({
        command: name,
        displayName: optional(name),
        localId: optional(name),
        macroLocalId: optional(name),
        macroName: optional(name),
      }),
    ),
    associatedPrograms: entries(name),
  }),
})

type Configuration = z.infer<typeof sharedProfile>['configuration']

/**
 * Pages find a control by its id, and screen readers its name: two of one id would be taken for each other, and
 * the harmless one read out for both.
 */
const withOwnIds = ({ macros, hotkeys, ...rest }: Configuration) => {
  const owned = macros.map((macro) => ({ ...macro, id: createUUID() }))
  const ownIdOf = (id: string | undefined) => id && owned[macros.findIndex((macro) => macro.id === id)]?.id
  return {
    ...rest,
    macros: owned,
    hotkeys: hotkeys?.map((button) => ({
      ...button,
      localId: createUUID(),
      macroLocalId: ownIdOf(button.macroLocalId),
    })),
  }
}

/**
 * A profile that somebody shares, who may be anybody. It is held to the limits of commands from outside, and
 * only what people can see before they take it is let through: nothing comes along that no screen shows.
 */
export const readSharedProfile = (profile: unknown): RemoteMessage<UserDeviceProfile> => {
  const read = readArguments('Shared profile', z.tuple([sharedProfile]), [profile])
  if (!read.isAccepted) return read
  const [{ configuration, ...rest }] = read.content
  const { defaultLocale = DefaultVoiceLocale, platform = 'generic' } = rest
  const keys = new Set(getDefaultKeyMapping(defaultLocale, platform).map(({ key }) => key))
  const commandKeyMappings = configuration.commandKeyMappings?.filter(({ key }) => keys.has(key))
  return {
    isAccepted: true,
    content: { ...rest, configuration: { ...withOwnIds(configuration), commandKeyMappings } },
  }
}
