import { matchRecords } from '#shared/command-engine'
import type { MacroEvent, UserDeviceProfile } from '#shared/devices'

const isMouseButton = (key: string): boolean => key.startsWith('mouse_')

const isStepForPointer = ({ eventType, keys }: MacroEvent): boolean => {
  if (eventType === 'KeyPress' || eventType === 'KeyToggle') return keys?.some(isMouseButton) ?? false
  return eventType === 'MouseMove' || eventType === 'KeyRelease' || eventType === 'Pause'
}

/**
 * Whether a command of the profile only clicks, drags or moves the pointer. That happens wherever the pointer is, and
 * needs no program that has the keyboard: taking that from our own window would close the list that somebody clicks at.
 */
export const isForPointer = (command: string, { configuration }: UserDeviceProfile): boolean => {
  const text = command.toLowerCase()
  const macros = matchRecords(text, configuration.macros).exact
  if (macros.length > 0)
    return macros.every(({ events }) => events.length > 0 && events.every(isStepForPointer))
  return matchRecords(text, configuration.commandKeyMappings).exact.some(({ key }) => isMouseButton(key))
}
