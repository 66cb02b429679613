import { usePhiStore } from '#renderer/text-generation'
import { isCreateMode, type PanelContextValue, type PanelMode } from '../modes/index.ts'
import { runTextTask } from '../text-tasks/index.ts'

const actionLabels: Partial<Record<PanelMode, string>> = {
  generate: 'common:generate',
  rewrite: 'common:rewrite',
  translate: 'common:translate',
}

/** What the composer's button does in each mode but that for commands, which never keep it waiting. */
export const usePanelComposerSubmit = () => {
  const isBusy = usePhiStore(
    (state) => state.generatingText || state.preparingPhiModel || state.isLoadingPhiModel,
  )
  const isRunning = usePhiStore((state) => state.isRunning)
  return {
    buttonState(mode: PanelMode): 'send' | 'starting' | 'stop' {
      // A model that is still being fetched or made ready keeps nobody from asking.
      if (!isCreateMode(mode) || !isRunning) return 'send'
      return isBusy ? 'stop' : 'starting'
    },
    /** A translation key. */
    actionLabel: (mode: PanelMode): string => actionLabels[mode] ?? 'common:microphone.controls.send',
    stop: () => usePhiStore.getState().handleStop(),
    /** False when there was no text to work on. */
    async submitMode(mode: PanelMode, text: string, context: PanelContextValue | null): Promise<boolean> {
      return isCreateMode(mode) && runTextTask({ type: mode, instruction: text, context, isSpoken: false })
    },
  }
}
