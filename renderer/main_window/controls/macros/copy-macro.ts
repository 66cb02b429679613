import type { EditedMacro } from '#renderer/controls/profile-editor'
import { hotkeyPrefix } from '#shared/commands'
import type { ProfileHotkey } from '#shared/devices'
import { createUUID } from '#shared/lib'
import { i18n } from '#shared/localization'

/** A copy of a macro that has buttons of its own. Stars belong to the panel, and aren't copied. */
export const copyOfMacro = (
  { isFavorite: _star, ...macro }: EditedMacro,
  hotkeys: readonly ProfileHotkey[],
): { newMacro: EditedMacro; hotkeys: ProfileHotkey[] } => {
  const id = createUUID()
  const added: ProfileHotkey[] = []
  const commands = macro.commands.map((input) => {
    if (input.commandType !== 'hotkey') return { ...input }
    const localId = createUUID()
    const command = `${input.command}_copy`
    const name = input.command.startsWith(hotkeyPrefix)
      ? input.command.slice(hotkeyPrefix.length)
      : input.command
    const displayName = i18n.t('common:hotkey.copySuffix', { name })
    added.push({ localId, command, displayName, macroLocalId: id })
    return { ...input, command, hotkeyLocalId: localId }
  })
  const name = macro.name ? i18n.t('common:macros.copySuffix', { name: macro.name }) : macro.name
  return {
    newMacro: { ...structuredClone(macro), id, name, commands },
    hotkeys: [...hotkeys, ...added],
  }
}
