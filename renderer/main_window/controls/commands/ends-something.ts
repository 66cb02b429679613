import { closingChord } from '#shared/app-names'
import { matchRecords } from '#shared/command-engine'
import type { MacroEvent, UserDeviceProfile } from '#shared/devices'
import { canonicalKey } from '#shared/devices/key-names'

/** They close a dialog with all that was written there, or send a message. */
const ending: readonly string[] = ['escape', 'enter', 'return']

const endsBy = (keys: readonly string[]): boolean =>
  keys.length === 1
    ? ending.includes(keys[0]?.toLowerCase() ?? '')
    : closingChord.test(keys.map(canonicalKey).join('+'))

const isShortcut = (keys: readonly string[]): boolean =>
  keys.length > 1 && keys.some((key) => ['ctrl', 'cmd'].includes(canonicalKey(key)))

/** Whether a command of the profile presses such keys. */
const presses = (
  command: string,
  profile: UserDeviceProfile | null,
  areThey: (keys: readonly string[]) => boolean,
): boolean => {
  const text = command.trim().toLowerCase()
  const isPress = ({ eventType, keys }: MacroEvent) => eventType === 'KeyPress' && areThey(keys ?? [])
  return (
    matchRecords(text, profile?.configuration.macros).exact.some(({ events }) => events.some(isPress)) ||
    matchRecords(text, profile?.configuration.commandKeyMappings).exact.some(({ key }) => areThey([key]))
  )
}

/** Whether a command of the profile does something that nobody can take back. */
export const endsSomething = (command: string, profile: UserDeviceProfile | null): boolean =>
  presses(command, profile, endsBy)

/** Whether a command of the profile presses a shortcut, which may change what people have written. */
export const pressesShortcut = (command: string, profile: UserDeviceProfile | null): boolean =>
  presses(command, profile, isShortcut)
