import { useWorkflowStore } from '#renderer/workflow/store'
import { useIsRunOpen } from '#renderer/workflow/thread'

/** Whether the run that is told of belongs to the session, and whether it goes on. */
export const useSessionRun = (sessionId: string): { isOwn: boolean; isLive: boolean } => {
  const activeSessionId = useWorkflowStore((state) => state.activeSessionId)
  const wanted = useWorkflowStore((state) => state.currentUserInput?.continueFromSessionId)
  const isStarting = useWorkflowStore((state) => state.isWorkflowStarting)
  const isAtWork = useIsRunOpen()
  // Until the main process has taken it up, only this window knows where a run belongs.
  const isOwn = isStarting && wanted ? wanted === sessionId : activeSessionId === sessionId
  return { isOwn, isLive: isOwn && isAtWork }
}
