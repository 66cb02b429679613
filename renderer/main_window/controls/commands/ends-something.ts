import { matchRecords } from '#shared/command-engine'
import type { MacroEvent, UserDeviceProfile } from '#shared/devices'

/** They close a dialog with all that was written there, or send a message. */
const ending: readonly string[] = ['escape', 'enter', 'return']

const endsBy = (keys: readonly string[]): boolean =>
  keys.length === 1 && ending.includes(keys[0]?.toLowerCase() ?? '')

/** Whether a command of the profile does something that nobody can take back. */
export const endsSomething = (command: string, profile: UserDeviceProfile | null): boolean => {
  const text = command.trim().toLowerCase()
  const isEnd = ({ eventType, keys }: MacroEvent) => eventType === 'KeyPress' && endsBy(keys ?? [])
  return (
    matchRecords(text, profile?.configuration.macros).exact.some(({ events }) => events.some(isEnd)) ||
    matchRecords(text, profile?.configuration.commandKeyMappings).exact.some(({ key }) => endsBy([key]))
  )
}
