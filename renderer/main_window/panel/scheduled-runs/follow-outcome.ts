import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { failureText } from '#renderer/workflow/view'
import { together } from '#shared/lib'
import { i18n } from '#shared/localization'
import type { ScheduledRunRequest, ScheduledRunResult } from '#shared/schedule'
import {
  isOneOfStatuses,
  WORKFLOW_TERMINAL_STATUSES,
  type WorkflowActiveSession,
  type WorkflowStatusUpdate,
} from '#shared/workflow'
import { endUnansweredQuestions } from './wait-for-answers.ts'

type Outcome = Pick<ScheduledRunResult, 'status' | 'error'>

const outcomeOf = (update: WorkflowStatusUpdate): Outcome => {
  const { status, errorCode } = update
  if (status === 'completed') return { status: 'success' }
  if (status !== 'failed' || errorCode === 'CANCELED') return { status: 'interrupted' }
  return { status: 'failed', error: failureText(i18n.t, update) }
}

/**
 * Tells of a scheduled run which session of the history it has, and how it ends. The assistant has one run at a time,
 * and names the session of one between its first and its last status. Returns its own undoing.
 */
export const followOutcome = (
  { taskId, runId }: Pick<ScheduledRunRequest, 'taskId' | 'runId'>,
  requestId: string,
): (() => void) => {
  let hasBegun = false
  let outcome: Outcome | null = null
  const finish = (sessionId?: string | null) => {
    end()
    if (outcome) sendFromRenderer('scheduled-run-result', { taskId, runId, ...outcome, sessionId })
  }
  const followStatus = (update: WorkflowStatusUpdate) => {
    if (update.requestId !== requestId || !isOneOfStatuses(WORKFLOW_TERMINAL_STATUSES, update.status)) return
    outcome = outcomeOf(update)
    // The history says right after this whether it keeps the run.
    if (!hasBegun) finish()
  }
  const followSession = ({ sessionId, isRunning }: WorkflowActiveSession) => {
    if (!isRunning) {
      if (outcome) finish(sessionId)
      return
    }
    hasBegun = true
    if (sessionId) sendFromRenderer('scheduled-run-session', { taskId, runId, sessionId })
  }
  const end = together(
    onRendererEvent('workflow-status', followStatus),
    onRendererEvent('workflow-error', followStatus),
    onRendererEvent('workflow-active-session', followSession),
    endUnansweredQuestions(),
  )
  return end
}
