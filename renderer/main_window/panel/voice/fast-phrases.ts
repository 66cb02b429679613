import { UNKNOWN_WORD } from '#renderer/speech'
import { stripAppExtension } from '#shared/app-names'
import { GetCommandType, RemoteDeviceControlIds } from '#shared/commands'
import type { CustomControl, UserDeviceProfile } from '#shared/devices'

/** More would make the recogniser slow again. */
const MOST_PROGRAMS = 300

const plain = (phrases: readonly string[]): string[] =>
  phrases.map((phrase) => phrase.toLowerCase().trim()).filter(Boolean)

/** What people call a program: "Microsoft Word (User).exe" is "microsoft word", and "word". */
const spokenNames = (name: string): string[] => {
  const spoken = stripAppExtension(name)
    .replace(/\([^)]*\)/g, ' ')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()
  return spoken.startsWith('microsoft ') ? [spoken, spoken.slice('microsoft '.length)] : [spoken]
}

/** The phrases that the recogniser listens for in the fast mode; everything else is an unknown word to it. */
export const buildOptimisticGrammar = (
  commands: readonly string[],
  prefixCommands: readonly string[],
  appNames: readonly string[],
  extraPhrases: readonly string[] = [],
): string[] => {
  const programs = new Set(appNames.slice(0, MOST_PROGRAMS).flatMap(spokenNames).filter(Boolean))
  const opened = plain(prefixCommands).flatMap((prefix) =>
    [...programs].map((program) => `${prefix} ${program}`),
  )
  return [...new Set([...plain(commands), ...opened, ...plain(extraPhrases), UNKNOWN_WORD])]
}

interface Heard {
  readonly profile: UserDeviceProfile
  readonly controls: readonly CustomControl[]
  readonly appNames: readonly string[]
  readonly extraPhrases: readonly string[]
}

/** Everything that somebody may say to the device with these controls; empty when there is nothing. */
export const fastPhrasesFor = ({ profile, controls, appNames, extraPhrases }: Heard): string[] => {
  const { commandKeyMappings, macros } = profile.configuration
  const own = [...(commandKeyMappings ?? []), ...(macros ?? [])].flatMap(({ commands }) => commands ?? [])
  const commands = [
    ...own.filter((command) => GetCommandType(command) === 'voice'),
    ...controls.flatMap((control) => control.commands),
  ]
  if (commands.length === 0) return []
  const opening = controls.filter(({ id }) => id === RemoteDeviceControlIds.NorvantaOpenApp)
  return buildOptimisticGrammar(
    commands,
    opening.flatMap((control) => control.commands),
    appNames,
    extraPhrases,
  )
}
