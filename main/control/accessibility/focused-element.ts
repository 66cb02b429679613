import type { AccessibilityElement } from '#shared/accessibility'
import { requestAccessibilityMethod } from './request-accessibility-method.ts'

const TIMEOUT_MS = 800

/** What has the keyboard now; null when nobody can tell in time. */
export const captureFocusedElement = (): Promise<AccessibilityElement | null> =>
  requestAccessibilityMethod('getActiveElement', { timeoutMs: TIMEOUT_MS })
