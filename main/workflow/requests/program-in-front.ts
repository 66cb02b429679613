import { requestAccessibilityMethod } from '#main/control/accessibility'
import { type AccessibilityApp, isNorvanta } from '#shared/accessibility'
import type { ProgramInFront } from '#shared/app-names'
import { systemClock, wait } from '#shared/lib'

/** After one of our windows has given the keyboard away, the system may name it for so long. */
const SETTLING_MS = 1000
const LOOK_INTERVAL_MS = 30

interface Accessibility {
  readonly isReady: boolean
  readonly lastUserApp: AccessibilityApp | null
}

/**
 * The program that the person works in, also while a window of ours has the keyboard; null when unknown. The
 * element with the keyboard is known before the change of programs is told.
 */
export const findProgramInFront = async (
  accessibility: Accessibility,
  hasOwnFocus: () => boolean,
): Promise<ProgramInFront | null> => {
  if (!accessibility.isReady) return null
  const end = systemClock.now() + SETTLING_MS
  let focused = await requestAccessibilityMethod('getActiveElement')
  while (focused && isNorvanta(focused.appName) && !hasOwnFocus() && systemClock.now() < end) {
    await wait(systemClock, LOOK_INTERVAL_MS)
    focused = await requestAccessibilityMethod('getActiveElement')
  }
  const { appName = '', name: title, domain } = accessibility.lastUserApp ?? {}
  const known = { appName, title, ...(domain && { site: domain }) }
  if (!focused?.appName || isNorvanta(focused.appName)) return appName ? known : null
  const { name: field, domain: site = focused.appName === appName ? domain : undefined } = focused
  return {
    ...(focused.appName === appName ? known : { appName: focused.appName }),
    field,
    ...(site && { site }),
  }
}
