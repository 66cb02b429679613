import {
  CAN_TYPE_TIMEOUT_MS,
  captureFocusedElement,
  requestAccessibilityMethod,
} from '#main/control/accessibility'
import { createLogger } from '#main/node'
import { type AccessibilityElement, isNorvanta, isSameElement } from '#shared/accessibility'
import { type Clock, wait } from '#shared/lib'

/** How long a program may take over the change. */
const SETTLING_MS = 60
const logger = createLogger('[HoldToDictate]:')

const isOurs = ({ processId, appName }: AccessibilityElement): boolean =>
  processId === process.pid || isNorvanta(appName)

/**
 * Gives the focus back to where it was when the person began to speak, if it was taken from them. Whoever went to
 * another program has done so on purpose, and stays there.
 */
export const restoreFocus = async (target: AccessibilityElement | null, clock: Clock): Promise<void> => {
  const focused = target && (await captureFocusedElement())
  if (!target || !focused || isSameElement(focused, target)) return
  if (isOurs(focused) && !isOurs(target)) {
    logger.debug("focus moved to Norvanta; returning it to the user's app")
    await requestAccessibilityMethod('canType', {
      args: { norvantaFocus: 'recover' },
      timeoutMs: CAN_TYPE_TIMEOUT_MS,
    })
  } else if (focused.processId === target.processId) {
    logger.debug(`focus moved to ${focused.controlType || 'element'} in ${focused.appName}; restoring`)
    await requestAccessibilityMethod('setFocusOnElement', { args: { element: target } })
    await wait(clock, SETTLING_MS)
  }
}
