import { useAccessibilityStore } from '#renderer/controls/accessibility'
import { usePhiStore } from '#renderer/text-generation'

/** Whether something is at work for the person. Whoever works long joins here. */
export const useIsActive = (): boolean =>
  [useAccessibilityStore((state) => state.isProcessing), usePhiStore((state) => state.isRunning)].includes(
    true,
  )
