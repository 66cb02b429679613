import { matchRecords } from '#shared/command-engine'
import type { Macro, MacroEvent, UserDeviceProfile } from '#shared/devices'

const isMouseButton = (key: string): boolean => key.startsWith('mouse_')

const pressesButton = ({ eventType, keys }: MacroEvent): boolean =>
  (eventType === 'KeyPress' || eventType === 'KeyToggle') && (keys?.some(isMouseButton) ?? false)

const isStepForPointer = (step: MacroEvent): boolean =>
  pressesButton(step) || ['MouseMove', 'KeyRelease', 'Pause'].includes(step.eventType)

const isKeyForPointer = (text: string, { configuration }: UserDeviceProfile): boolean =>
  matchRecords(text, configuration.commandKeyMappings).exact.some(({ key }) => isMouseButton(key))

const macrosOf = (text: string, { configuration }: UserDeviceProfile): readonly Macro[] =>
  matchRecords(text, configuration.macros).exact

/** Whether the macro presses a button of the mouse before it has moved the pointer elsewhere. */
const clicksOnTheSpot = ({ events }: Macro): boolean => {
  const first = events.findIndex(pressesButton)
  const before = events.slice(0, Math.max(0, first))
  const way = (axis: 'mouseMoveX' | 'mouseMoveY') => before.reduce((sum, step) => sum + (step[axis] ?? 0), 0)
  return first >= 0 && way('mouseMoveX') === 0 && way('mouseMoveY') === 0
}

/** Whether a command of the profile clicks where the pointer rests, among other things. */
export const isClickOnTheSpot = (command: string, profile: UserDeviceProfile): boolean => {
  const text = command.toLowerCase()
  const macros = macrosOf(text, profile)
  return macros.length > 0 ? macros.some(clicksOnTheSpot) : isKeyForPointer(text, profile)
}

/**
 * Whether a command of the profile only clicks, drags or moves the pointer. That happens wherever the pointer is, and
 * needs no program that has the keyboard: taking that from our own window would close the list that somebody clicks at.
 */
export const isForPointer = (command: string, profile: UserDeviceProfile): boolean => {
  const text = command.toLowerCase()
  const macros = macrosOf(text, profile)
  return macros.length > 0
    ? macros.every(({ events }) => events.length > 0 && events.every(isStepForPointer))
    : isKeyForPointer(text, profile)
}
