import type { Translate } from '#shared/localization'
import { allControls } from './display.ts'
import { hotkeyPrefix, mouseMovePrefix } from './kinds.ts'

type Command = string | null | undefined

// The first one counts, should two have the same value.
const controlsByValue = new Map(allControls.toReversed().map((control) => [control.value, control]))

/** Keys of a keyboard are shown by their label, which only some languages translate. */
const titleOfControl = (command: string, translate: Translate): string | undefined => {
  const control = controlsByValue.get(command)
  if (!control) return undefined
  if (!('isExternalKeyboard' in control)) return translate(control.title)
  return control.translationKey ? translate(control.translationKey) : control.title
}

const sayIn = (translate: Translate) => (value: string) => translate('common:voice.say', { value })

const displayName = (command: Command, translate: Translate, say: (phrase: string) => string): string => {
  if (!command) return translate('common:noName')
  if (command.startsWith(mouseMovePrefix))
    return translate('common:event.mouseMove.command', { command: command.slice(mouseMovePrefix.length) })
  const title = titleOfControl(command, translate)
  if (title !== undefined) return title
  return command.startsWith(hotkeyPrefix)
    ? translate('common:hotkey.tap', { value: command.slice(hotkeyPrefix.length) })
    : say(command)
}

/** What stands for a command wherever people read of it: how it is given, in their language. */
export const getCommandDisplayName = (command: Command, translate: Translate): string =>
  displayName(command, translate, sayIn(translate))

/**
 * Names commands as `getCommandDisplayName` does. The words around a phrase are translated only once: for thousands of
 * phrases people would have to wait.
 */
export const createCommandNames = (translate: Translate): ((command: string) => string) => {
  const [before, after] = sayIn(translate)('\0').split('\0')
  return (command) => displayName(command, translate, (phrase) => `${before}${phrase}${after}`)
}

/** What a macro without a name is called, after one of its commands. */
export const getMacroFallbackName = (command: Command, translate: Translate): string =>
  command ? (titleOfControl(command, translate) ?? command) : translate('common:noName')

/** Where the texts of a built-in control stand: its name, its phrases, and what people read when it was done. */
export const getDeviceControlIdTranslationBase = (id: string): string =>
  `common:customControls.deviceControls.controls.${id}`
