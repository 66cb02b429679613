import {
  type AiHistoryMessage,
  type AiHistoryMetadata,
  type AiHistorySession,
  type ModelTraceEntry,
  sessionTitleOf,
} from '#shared/ai-history'
import type { ChosenSkill } from '#shared/extensions'
import { createUUID } from '#shared/lib'
import {
  type ContentLedgerItem,
  contentLedgerById,
  mergeContentLedger,
  referencedContentIds,
  type WorkflowStartRequest,
  type WorkflowStatus,
  type WorkflowStep,
} from '#shared/workflow'

/** Results that a run has to show so far. */
export interface RunContent {
  /** With those of earlier turns. */
  readonly steps: readonly WorkflowStep[]
  readonly contentItems: readonly ContentLedgerItem[]
  /** The model's side of the whole conversation; null before it is known. */
  readonly trace: readonly ModelTraceEntry[] | null
  readonly model: string | undefined
  readonly skills: readonly ChosenSkill[]
}

type Asked = Pick<WorkflowStartRequest, 'goal' | 'displayGoal' | 'attachments' | 'displayContext'>

const shownGoalOf = ({ goal, displayGoal }: Asked): string => (displayGoal ?? goal).trim()

const questionOf = (asked: Asked): AiHistoryMessage => ({
  id: createUUID(),
  role: 'user',
  content: shownGoalOf(asked),
  timestamp: new Date().toISOString(),
  ...(asked.attachments?.length && { attachments: asked.attachments }),
  ...(asked.displayContext && { context: asked.displayContext }),
})

/** The assistant got more than the person wrote: what they had selected or attached. */
const agentGoalOf = (asked: Asked) => {
  const goal = asked.goal.trim()
  return goal === shownGoalOf(asked) ? undefined : goal
}

/** Null for a run of which there would be nothing to read. */
export const startSession = (
  request: WorkflowStartRequest,
  origin: Partial<AiHistoryMetadata>,
): AiHistorySession | null => {
  const workflowGoal = shownGoalOf(request)
  if (!workflowGoal || !request.goal.trim()) return null
  const question = questionOf(request)
  return {
    id: createUUID(),
    title: sessionTitleOf(workflowGoal),
    messages: [question],
    createdAt: question.timestamp,
    updatedAt: question.timestamp,
    source: 'workflow',
    isComplete: false,
    metadata: {
      ...origin,
      schemaVersion: 1,
      source: 'workflow',
      requestId: request.requestId,
      workflowGoal,
      workflowAgentGoal: agentGoalOf(request),
      ...(request.projectId && { projectId: request.projectId }),
    },
  }
}

/** The session with the next thing that was asked. Everything that tells it apart stays. */
export const buildContinuationSession = (session: AiHistorySession, asked: Asked): AiHistorySession => {
  const question = questionOf(asked)
  const last = session.messages.at(-1)
  const isAsked = last?.role === 'user' && last.content === question.content
  return {
    ...session,
    messages: question.content && !isAsked ? [...session.messages, question] : session.messages,
    isComplete: false,
    metadata: { ...session.metadata, workflowAgentGoal: agentGoalOf(asked) },
  }
}

/** A run that was stopped before it had done anything isn't worth keeping. */
export const shouldSaveWorkflowRun = (status: WorkflowStatus, hasToolCompleted: boolean): boolean =>
  status === 'completed' || hasToolCompleted

const storedStep = (
  { restored, producedContent, consumedContentIds, ...step }: WorkflowStep,
  kept: ReadonlyMap<string, ContentLedgerItem>,
): WorkflowStep => {
  const isKept = step.producedContentId !== undefined && kept.has(step.producedContentId)
  return {
    ...step,
    ...(producedContent !== undefined && !isKept && { producedContent }),
    ...(consumedContentIds && { consumedContentIds: consumedContentIds.filter((id) => kept.has(id)) }),
  }
}

/** The session as it is stored now. A text that several steps use is stored once. */
export const fillSession = (
  session: AiHistorySession,
  { steps, contentItems, trace, model, skills }: RunContent,
): AiHistorySession => {
  const items = mergeContentLedger(contentItems, [], referencedContentIds(steps))
  const kept = contentLedgerById(items)
  return {
    ...session,
    updatedAt: new Date().toISOString(),
    ...(model && { model }),
    metadata: {
      ...session.metadata,
      ...(model && { model }),
      ...(trace && { modelTrace: trace }),
      ...(skills.length > 0 && { skills }),
      ...(items.length > 0 && { contentItems: items }),
      workflowSteps: steps.map((step) => storedStep(step, kept)),
    },
  }
}

/** The session once the run is over, with what the assistant said last. */
export const closeSession = (
  session: AiHistorySession,
  reply: string,
  status: WorkflowStatus,
): AiHistorySession => {
  const now = new Date().toISOString()
  const answer: AiHistoryMessage = { id: createUUID(), role: 'assistant', content: reply, timestamp: now }
  return {
    ...session,
    messages: [...session.messages, answer],
    isComplete: status === 'completed',
    lastResultAt: now,
  }
}
