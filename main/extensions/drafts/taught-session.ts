import type { AiHistorySession } from '#shared/ai-history'
import { isRecord } from '#shared/lib'
import type { ContentLedgerItem, WorkflowStep } from '#shared/workflow'

/** What was done in a run or a recording. */
export type TaughtStep = Partial<WorkflowStep> & Required<Pick<WorkflowStep, 'title' | 'toolArgs'>>

/** The steps that are worth repeating, in their order. They are read from a file, so anything may be missing. */
export const stepsOf = ({ metadata }: AiHistorySession): readonly TaughtStep[] =>
  (metadata.workflowSteps ?? [])
    .filter(isRecord)
    .map((step: Partial<WorkflowStep>) => ({
      ...step,
      title: step.title ?? '',
      toolArgs: step.toolArgs ?? {},
    }))
    .filter(({ status, isFailed }) => !isFailed && status !== 'failed' && status !== 'declined')

/** The texts and files that the session has read or written. */
export const contentOf = ({ metadata }: AiHistorySession): readonly Partial<ContentLedgerItem>[] =>
  (metadata.contentItems ?? []).filter(isRecord)
