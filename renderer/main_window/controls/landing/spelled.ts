import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { useCurrentDeviceStore } from '#renderer/controls/devices'
import { isLandingDevice } from './open-landing-panel.ts'

/** Whether letters are written into a form by their names. */
export const isSpelling = (): boolean => isLandingDevice(useCurrentDeviceStore.getState().id)

/** Stands for whatever may belong to a password. */
const DOT = '•'
/** The keys that go through a form and write nothing. */
const movingKeys = ['tab', 'enter', 'backspace']

/**
 * The words as they may be shown. Where somebody signs in they spell their password, and nobody must read it in the
 * panel: only phrases that press a button, or go through the form, are shown.
 */
export const withoutSpelled = (text: string): string => {
  const { currentProfile } = useCurrentDeviceStore.getState()
  if (!text || !isSpelling()) return text
  const said = text.trim().toLowerCase()
  const macro = currentProfile?.configuration.macros.find(({ commands }) =>
    commands?.some((phrase) => phrase.toLowerCase() === said),
  )
  const isMove = macro?.events.some(({ keys }) => keys?.some((key) => movingKeys.includes(key)))
  const isPress = !macro && useGlobalCustomControlsStore.getState().getFinalControlMacro(said) !== null
  return isMove || isPress ? text : DOT
}
