/** Other programs, as a window sees them, and the texts that they couldn't take. */
export { useAccessibilityStore } from './accessibility-store.ts'
export type { FirstPlace } from './press.ts'
export { useAccessibilityBridge } from './use-accessibility-bridge.ts'
export { useCapturedTexts } from './use-captured-texts.ts'
