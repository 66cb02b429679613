import type { UserDeviceProfile } from '#shared/devices'

/** One use of a command in a profile. */
export interface CommandReference {
  /** The profile's id. */
  id: string
  source: 'macro' | 'key' | 'dictationCommand'
  value: string
  name: string
  /** The macro's id or the key's name. */
  macroOrKeyId: string
}

/** For every command the own profiles that use it. */
export const commandReferencesOf = (
  profiles: readonly UserDeviceProfile[],
): ReadonlyMap<string, readonly CommandReference[]> => {
  const references = new Map<string, CommandReference[]>()
  for (const { id, name, isPublic, configuration } of profiles) {
    if (isPublic || !id || !name) continue
    const note = (
      commands: readonly string[] | null | undefined,
      source: CommandReference['source'],
      macroOrKeyId: string,
    ) => {
      for (const command of commands ?? []) {
        const value = command.trim().toLowerCase()
        if (value)
          references.set(value, [...(references.get(value) ?? []), { id, source, value, name, macroOrKeyId }])
      }
    }
    for (const macro of configuration.macros) note(macro.commands, 'macro', macro.id ?? '')
    for (const { key, commands } of configuration.commandKeyMappings ?? []) note(commands, 'key', key)
    note(configuration.dictationCommands, 'dictationCommand', 'dictation')
  }
  return references
}
