import { requestAccessibilityMethod } from '#main/control/accessibility'
import type { DictationContext } from '#main/speech/rewrite'
import type { AccessibilityElement } from '#shared/accessibility'

const TIMEOUT_MS = 800

/** What has the keyboard now; null when nobody can tell in time. */
export const captureFocusedElement = (): Promise<AccessibilityElement | null> =>
  requestAccessibilityMethod('getActiveElement', { timeoutMs: TIMEOUT_MS })

/** What is known of the place where a text is going to stand; of nothing, nothing. */
export const captureDictationContext = async (
  element: AccessibilityElement | null,
): Promise<DictationContext | null> => {
  if (!element) return null
  const text = await requestAccessibilityMethod('getElementText', {
    args: { element },
    timeoutMs: TIMEOUT_MS,
  })
  const { appName, domain, name, controlType } = element
  return {
    ...(appName && { appName }),
    ...(domain && { domain }),
    ...(name && { fieldName: name }),
    ...(controlType && { controlType }),
    ...(text?.trim() && { existingText: text }),
  }
}

/** Only some programs number their elements; of others the name and the kind have to do. */
export const isSameElement = (one: AccessibilityElement, other: AccessibilityElement): boolean =>
  one.runtimeIds.length > 0 && other.runtimeIds.length > 0
    ? one.runtimeIds.join() === other.runtimeIds.join()
    : one.processId === other.processId && one.name === other.name && one.controlType === other.controlType
