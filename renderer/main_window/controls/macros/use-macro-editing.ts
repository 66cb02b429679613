import { useCallback, useState } from 'react'
import { type EditedMacro, useEditProfileStore } from '#renderer/controls/profile-editor'
import type { CommandType } from '#shared/commands'
import { copyOfMacro } from './copy-macro.ts'
import { newStep } from './steps/new-step.ts'

const editor = () => useEditProfileStore.getState()

const update = (macros: readonly EditedMacro[]) => {
  editor().updateMacros(macros)
  editor().setHasChanges(true)
}
/** Changes the macro with this id, as it is now: whoever asks may hold an older state of it. */
const change = (id: string, to: (macro: EditedMacro) => EditedMacro) =>
  update(editor().macros.map((macro) => (macro.id === id ? to(macro) : macro)))

/** What can be done to the macros of the open profile. They are always the same functions, so that cards keep. */
export const macroActions = {
  handleSearchChange: (text: string) => editor().setFilter(text),
  handleClearSearch: () => editor().setFilter(''),
  /** Puts a copy first, and gives its id. */
  copyMacro(macro: EditedMacro): string {
    const { newMacro, hotkeys } = copyOfMacro(macro, editor().hotkeys)
    editor().updateHotkeys(hotkeys)
    update([newMacro, ...editor().macros])
    return newMacro.id
  },
  handleRemoveMacro(macro: EditedMacro) {
    for (const input of macro.commands)
      if (input.commandType === 'hotkey') editor().removeHotkeyFromMacro(input)
    update(editor().macros.filter(({ id }) => id !== macro.id))
  },
  handleMacroChange: (macro: EditedMacro) => change(macro.id, () => macro),
  handleNameChange: (name: string, { id }: EditedMacro) => change(id, (macro) => ({ ...macro, name })),
  handleAddStep: ({ id }: EditedMacro) =>
    change(id, (macro) => ({ ...macro, events: [...macro.events, newStep()] })),
  handleCommandChange(command: string, { id }: EditedMacro, position: number) {
    const macro = editor().macros.find((other) => other.id === id)
    const input = macro?.commands[position]
    if (!macro || !input) return
    const hotkeyLocalId =
      input.commandType === 'hotkey'
        ? editor().updateHotkeyFromMacro(command, macro, position, input.command)
        : undefined
    const changed = { command, commandType: input.commandType, ...(hotkeyLocalId && { hotkeyLocalId }) }
    change(id, () => ({ ...macro, commands: macro.commands.with(position, changed) }))
  },
  handleRemoveCommand({ id }: EditedMacro, position: number) {
    const input = editor().macros.find((macro) => macro.id === id)?.commands[position]
    if (input?.commandType === 'hotkey') editor().removeHotkeyFromMacro(input)
    change(id, (macro) => ({ ...macro, commands: macro.commands.toSpliced(position, 1) }))
  },
} as const

/** Edits the macros of the open profile; at most one of them is in edit mode. */
export const useMacroEditing = () => {
  const filter = useEditProfileStore((state) => state.filter)
  const [editingMacroId, setEditingMacroId] = useState<string | null>(null)
  /** The macro that waits for the kind of its next input. */
  const [macroToAddCommand, setMacroToAddCommand] = useState<EditedMacro | null>(null)
  return {
    ...macroActions,
    filter,
    editingMacroId,
    setEditingMacroId,
    macroToAddCommand,
    setMacroToAddCommand,
    handleAddCommand: useCallback((macro: EditedMacro) => {
      editor().setHasChanges(true)
      setMacroToAddCommand(macro)
    }, []),
    handleAddCommandWithType(macro: EditedMacro | null, commandType: CommandType) {
      setMacroToAddCommand(null)
      editor().setHasChanges(true)
      if (!macro) return
      const input = { command: '', commandType }
      change(macro.id, ({ commands, ...rest }) => ({ ...rest, commands: [...commands, input] }))
    },
  }
}
