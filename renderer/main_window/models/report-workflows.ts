import { sendFromRenderer } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { useWorkflowStore } from '#renderer/workflow/store'
import { EnableAiWorkflows } from '#shared/features'

/** Tells the main process once that this person can use workflows on this computer. */
export const reportWorkflows = (): (() => void) => {
  const tell = () => {
    const { currentUser, isFeatureFlagEnabled } = useCurrentUserStore.getState()
    if (!currentUser || useWorkflowStore.getState().workflowCapability === null) return
    end()
    const { isWorkflowPlatformSupported } = useWorkflowStore.getState()
    sendFromRenderer(
      'workflow-enabled',
      isWorkflowPlatformSupported && isFeatureFlagEnabled(EnableAiWorkflows),
    )
  }
  const ends = [useCurrentUserStore.subscribe(tell), useWorkflowStore.subscribe(tell)]
  const end = () => {
    for (const unsubscribe of ends) unsubscribe()
  }
  tell()
  return end
}
