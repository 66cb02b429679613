import { requestAccessibilityMethod } from '#main/control/accessibility'
import type { DictationContext } from '#main/speech/rewrite'
import type { AccessibilityElement } from '#shared/accessibility'

const TIMEOUT_MS = 800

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
