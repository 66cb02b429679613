import { onRendererEvent } from '#renderer/messaging'
import { useWorkflowStore } from '#renderer/workflow/store'
import { together } from '#shared/lib'
import type { WorkflowQuestion, WorkflowToolApproval } from '#shared/workflow'

/** Nobody may be there, and all later tasks would be skipped. */
const ANSWER_LIMIT_MS = 10 * 60_000

const refuse = ({ requestId, actionRequests }: WorkflowToolApproval) =>
  useWorkflowStore.getState().provideToolDecision(
    requestId,
    actionRequests.map(() => ({ type: 'reject' })),
  )
const skip = ({ requestId }: WorkflowQuestion) =>
  useWorkflowStore.getState().provideInput({ requestId, answers: {} })

/**
 * Takes a question that nobody answers for a no, so that the run goes on without what it asked for. Returns its own
 * undoing.
 */
export const endUnansweredQuestions = (): (() => void) => {
  const waiting = new Map<string, ReturnType<typeof setTimeout>>()
  const wait = (requestId: string, giveUp: () => void) =>
    waiting.set(requestId, setTimeout(giveUp, ANSWER_LIMIT_MS))
  const clear = ({ requestId }: { readonly requestId: string }) => clearTimeout(waiting.get(requestId))
  const end = together(
    onRendererEvent('workflow-tool-approval', (approval) => wait(approval.requestId, () => refuse(approval))),
    onRendererEvent('workflow-tool-approval-cleared', clear),
    onRendererEvent('workflow-question', (question) => wait(question.requestId, () => skip(question))),
    onRendererEvent('workflow-question-cleared', clear),
  )
  return () => {
    end()
    for (const timer of waiting.values()) clearTimeout(timer)
  }
}
