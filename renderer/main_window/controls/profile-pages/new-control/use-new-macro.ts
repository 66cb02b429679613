import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { type EditedMacro, isEmptyEvent, useEditProfileStore } from '#renderer/controls/profile-editor'
import { getCommandDisplayName, hotkeyPrefix } from '#shared/commands'
import type { MacroCommand } from '#shared/devices'
import { createUUID } from '#shared/lib'

const isGiven = ({ command }: MacroCommand) => command.replace(hotkeyPrefix, '').trim() !== ''

/**
 * The first input and the first step are there from the start: both are needed anyway. Most people want to have
 * something written first.
 */
const blankMacro = (): EditedMacro => ({
  id: createUUID(),
  name: '',
  commands: [{ command: '', commandType: 'voice' }],
  events: [{ eventType: 'Type', typedPhrase: '' }],
})
const blank = blankMacro()

/** The macro of the page for new ones, as far as it is made. */
export const useNewMacro = () => {
  const { t } = useTranslation()
  const macro = useEditProfileStore((state) => state.newMacro) ?? blank
  /** From then on a second press of the button finds nothing, and nothing is missing. */
  const isAdded = useRef(false)
  /** Without what nobody has filled in yet. */
  const made: EditedMacro = {
    ...macro,
    // Nobody hears the blanks around a phrase, and it would pass for another one than its equal.
    commands: macro.commands.filter(isGiven).map((input) => ({ ...input, command: input.command.trim() })),
    events: macro.events.filter((event) => !isEmptyEvent(event)),
  }
  const isComplete = made.commands.length > 0 && made.events.length > 0
  return {
    macro,
    made,
    isComplete,
    change(macro: EditedMacro) {
      const { setNewMacro, setHasChanges } = useEditProfileStore.getState()
      isAdded.current = false
      setNewMacro(macro)
      setHasChanges(true)
    },
    /** Puts it before the others, and gives its id; nothing while something is missing. */
    add(): string | null {
      if (!isComplete) {
        if (!isAdded.current) useAlertsStore.getState().showError(t('common:macros.notConfigured'))
        return null
      }
      const editor = useEditProfileStore.getState()
      const id = createUUID()
      const [first] = made.commands
      const added = { ...made, id, name: getCommandDisplayName(first?.command ?? '', t) }
      const commands = added.commands.map((input, position) => {
        if (input.commandType !== 'hotkey') return input
        const hotkeyLocalId = editor.updateHotkeyFromMacro(input.command, added, position, input.command)
        return hotkeyLocalId ? { ...input, hotkeyLocalId } : input
      })
      editor.updateMacros([{ ...added, commands }, ...editor.macros])
      editor.setNewMacro(null)
      // Otherwise a search among the others may keep it out of sight.
      editor.setFilter('')
      isAdded.current = true
      editor.setHasChanges(true)
      return id
    },
  }
}
