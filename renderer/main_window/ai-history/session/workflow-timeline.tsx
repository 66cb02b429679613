import { startWorkflowFromHistorySession } from '#renderer/workflow/run'
import { restorePanelHistoryTurns } from '#renderer/workflow/run-data'
import { useWorkflowStore } from '#renderer/workflow/store'
import { CurrentTurn, RunAttention } from '#renderer/workflow/thread'
import { InterruptedRunNotice, WorkflowTurnContent } from '#renderer/workflow/view'
import type { AiHistorySession } from '#shared/ai-history'
import { useSessionRun } from './use-session-run.ts'

/** What was asked for and done, turn by turn, with the run that goes on now at its end. */
export const WorkflowTimeline = ({ session }: { session: AiHistorySession }) => {
  const { isOwn, isLive } = useSessionRun(session.id)
  const { goal, timestamp = 0 } = useWorkflowStore((state) => state.currentUserInput) ?? {}
  const hasSucceeded = useWorkflowStore((state) => state.status.status === 'completed')
  const stored = restorePanelHistoryTurns(session)
  const last = stored.at(-1)
  // A run that has done something is stored before it ends. The same may have been asked and answered before.
  const isStored = last?.prompt === goal && (!last?.reply || last.timestamp >= timestamp)
  const showsRun = isOwn && goal !== undefined && (isLive || (!hasSucceeded && !isStored))
  const turns = showsRun && isStored ? stored.slice(0, -1) : stored
  const retry = async () => {
    if (!last) return
    const { prompt, context, attachments } = last
    const about = context ? { source: context.source, customText: context.text } : null
    await startWorkflowFromHistorySession(session.id, prompt, about, attachments)
  }
  return (
    <>
      {isOwn && <RunAttention />}
      {turns.map((turn) => (
        <WorkflowTurnContent key={`${turn.timestamp}-${turn.prompt}`} {...turn} defaultExpanded />
      ))}
      {showsRun && <CurrentTurn />}
      {!session.isComplete && !showsRun && <InterruptedRunNotice onRetry={retry} />}
    </>
  )
}
