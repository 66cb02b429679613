import { useAccessibilityStore } from '#renderer/controls/accessibility'

/** Whether something is at work for the person. Whoever works long joins here. */
export const useIsActive = (): boolean => useAccessibilityStore((state) => state.isProcessing)
