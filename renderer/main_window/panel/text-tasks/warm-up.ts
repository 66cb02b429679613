import { findOwnComputer } from '#renderer/controls'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { readListCopy, useCurrentUserStore } from '#renderer/session'
import { usePhiStore } from '#renderer/text-generation'
import { isAutoWarmModelEnabled } from '#shared/devices'
import { EnableAiWorkflows } from '#shared/features'
import { sharedPromise } from '#shared/lib'
import { GENAI_MODEL_CONFIGS_CACHE } from '#shared/session'
import { useDesktopPanelStore } from '../store/index.ts'

/** The assistant gets the same model ready, with more room, and texts use it too. */
const isLeftToAssistant = async () =>
  useCurrentUserStore.getState().isFeatureFlagEnabled(EnableAiWorkflows) &&
  (await invokeFromRenderer('models-workflow-capability')).supported

const prepare = async () => {
  // Before the models are known none of them can be missing.
  if (readListCopy(GENAI_MODEL_CONFIGS_CACHE).length === 0) return
  const { isPhiWarmed, setIsPhiWarmed } = useDesktopPanelStore.getState()
  if (isPhiWarmed || usePhiStore.getState().isLoadingPhiModel) return
  if (!(await invokeFromRenderer('models-is-downloaded'))) return
  if (!isAutoWarmModelEnabled(findOwnComputer()) || (await isLeftToAssistant())) return
  sendFromRenderer('text-tasks-load')
  setIsPhiWarmed(true)
}

/** Gets the model ready before somebody asks for a text, if it is here. */
export const warmUp = sharedPromise(() =>
  prepare().catch((error: unknown) => console.error('The model could not be made ready:', error)),
)
