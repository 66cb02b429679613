import { hotkeyPrefix } from '#shared/commands'
import type { MacroCommand, ProfileHotkey } from '#shared/devices'
import { createUUID } from '#shared/lib'
import type { EditedMacro } from './records.ts'

interface NamedButton {
  hotkeys: readonly ProfileHotkey[]
  localId: string
}

/** The buttons after an input of a macro was given a name: its own one is renamed, or made. */
export const nameButton = (
  hotkeys: readonly ProfileHotkey[],
  command: string,
  macro: EditedMacro,
  position: number,
  oldCommand: string,
): NamedButton | null => {
  if (!command.startsWith(hotkeyPrefix)) return null
  const linkedId = macro.commands[position]?.hotkeyLocalId
  const held = hotkeys.find((button) =>
    linkedId
      ? button.localId === linkedId
      : button.command === oldCommand && button.macroLocalId === macro.id,
  )
  const localId = held?.localId || createUUID()
  const displayName = command.slice(hotkeyPrefix.length)
  const button = { ...held, localId, command, displayName, macroLocalId: macro.id }
  return {
    localId,
    hotkeys: held ? hotkeys.map((other) => (other === held ? button : other)) : [...hotkeys, button],
  }
}

/** Gives a button of the older form that of today: a macro's input names it. Without its macro it goes. */
export const convertButton = (
  hotkeys: readonly ProfileHotkey[],
  button: ProfileHotkey,
  macros: readonly EditedMacro[],
): { macros: readonly EditedMacro[]; hotkeys: readonly ProfileHotkey[] } => {
  const macro = macros.find(({ id }) => id === button.macroLocalId)
  if (!macro) return { macros, hotkeys: hotkeys.filter(({ localId }) => localId !== button.localId) }
  const command = `${hotkeyPrefix}${button.displayName || button.command}`
  const input: MacroCommand = {
    command,
    commandType: 'hotkey',
    ...(button.localId && { hotkeyLocalId: button.localId }),
  }
  return {
    macros: macros.map((other) =>
      other === macro ? { ...macro, commands: [...macro.commands, input] } : other,
    ),
    hotkeys: hotkeys.map((other) => (other.localId === button.localId ? { ...other, command } : other)),
  }
}
