import { useCurrentDeviceStore } from '#renderer/controls/devices'
import { getCursorFocusApp } from '#shared/accessibility'
import { systemClock, wait } from '#shared/lib'
import { giveKeyboard } from './held-enter.ts'
import { countUnderway } from './underway.ts'

/** Programs need a moment to take up the keyboard. */
const COMMAND_DELAY_MS = 100

const giveKeyboardAndAct = async (act: () => unknown, isToSpeak = false): Promise<boolean> => {
  const { currentApp, previousApp } = useCurrentDeviceStore.getState()
  const appName = getCursorFocusApp(currentApp, previousApp)
  const blur = giveKeyboard(appName, isToSpeak).catch(() => false)
  const [isSafe] = await Promise.all([blur, wait(systemClock, COMMAND_DELAY_MS)])
  if (isSafe) await act()
  return isSafe
}

/**
 * Gives the keyboard to the program that the person works in, and acts then. Without success nothing is
 * done: every key would end up in the panel itself.
 */
export const actInProgram = (act: () => unknown): Promise<boolean> => countUnderway(giveKeyboardAndAct(act))

/** Gives the keyboard back to where the person was, who goes on there by voice. That may be a text in our main window. */
export const returnKeyboardToSpeak = (): Promise<boolean> =>
  countUnderway(giveKeyboardAndAct(() => undefined, true))
