import { useWorkflowStore } from '#renderer/workflow/store'
import { useIsRunOpen } from '#renderer/workflow/thread'

/** Whether the run that is told of belongs to the session, and whether it goes on. */
export const useSessionRun = (sessionId: string): { isOwn: boolean; isLive: boolean } => {
  const activeSessionId = useWorkflowStore((state) => state.activeSessionId)
  // Of a run that begins elsewhere nobody knows yet where it belongs.
  const isKnown = useWorkflowStore((state) => state.currentUserInput !== null)
  const isAtWork = useIsRunOpen()
  const isOwn = isKnown && activeSessionId === sessionId
  return { isOwn, isLive: isOwn && isAtWork }
}
