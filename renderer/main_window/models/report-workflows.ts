import { sendFromRenderer } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { EnableAiWorkflows } from '#shared/features'
import { together } from '#shared/lib'
import { useModelsStore } from './store/index.ts'

/** Tells the main process once that this person can use workflows on this computer. */
export const reportWorkflows = (): (() => void) => {
  const tell = () => {
    const { currentUser, isFeatureFlagEnabled } = useCurrentUserStore.getState()
    if (!currentUser || useModelsStore.getState().workflowCapability === null) return
    end()
    const { isWorkflowPlatformSupported } = useModelsStore.getState()
    sendFromRenderer(
      'workflow-enabled',
      isWorkflowPlatformSupported && isFeatureFlagEnabled(EnableAiWorkflows),
    )
  }
  const end = together(useCurrentUserStore.subscribe(tell), useModelsStore.subscribe(tell))
  tell()
  return end
}
