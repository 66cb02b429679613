import { useAccessibilityStore } from '#renderer/controls/accessibility'
import { useVoiceCommandsStore } from '#renderer/speech'
import { usePhiStore } from '#renderer/text-generation'
import { useIsRunBusy } from '#renderer/workflow/thread'

/** Whether something is at work for the person. Whoever works long joins here. */
export const useIsActive = (): boolean =>
  [
    useAccessibilityStore((state) => state.isProcessing),
    usePhiStore((state) => state.isRunning),
    useIsRunBusy(),
    useVoiceCommandsStore((state) => state.isLoading || state.thinking || state.isLoadingModel),
  ].includes(true)
