import type { ClientToolCall } from '#shared/automation'
import { stripHelpLinks } from '#shared/help-links'
import type { LlamaBackendInfo } from '#shared/models'
import type { WorkflowErrorCode, WorkflowStatus, WorkflowUsageMetrics } from '#shared/workflow'
import type { AutomateRunSession, RunOutcome } from './automate-run-session.ts'
import { unwrapJsonReply } from './response-format.ts'

export const AWAITING_TOOL_RESULTS = 'awaiting_tool_results'

/** What another program gets of a run. */
export interface AutomateRunRecord {
  readonly schemaVersion: 1
  readonly requestId: string
  readonly taskId?: unknown
  readonly mode: 'assistant' | 'model'
  /** In UTC, as ISO 8601 has it. */
  readonly startedAt: string
  readonly completedAt: string
  readonly durationMs: number
  readonly model: string
  readonly appVersion: string
  readonly backend: LlamaBackendInfo
  readonly usage: WorkflowUsageMetrics | null
  readonly status: WorkflowStatus | typeof AWAITING_TOOL_RESULTS
  readonly answer: string
  /** The part of the answer that the program has asked for. */
  readonly finalAnswer?: string
  readonly errorCode?: WorkflowErrorCode
  /** Calls of the program's own tools, for which the run waits. */
  readonly toolCalls?: readonly ClientToolCall[]
  readonly resumeToken?: string
}

export interface RecordOrigin {
  readonly appVersion: string
  readonly backend: LlamaBackendInfo
  /** The model that the assistant runs now. */
  readonly modelName: string | undefined
}

const diagnosticsOf = ({ request: { include }, steps, events }: AutomateRunSession, trace: unknown) => ({
  ...(include?.steps && { steps }),
  ...(include?.trace && { trace }),
  ...(include?.events && { events }),
})

const answerOf = ({ request }: AutomateRunSession, { kind, ...outcome }: RunOutcome) => {
  if (!('report' in outcome)) return { status: AWAITING_TOOL_RESULTS, answer: '' } as const
  const { status, message = '', errorCode } = outcome.report.end
  const text = stripHelpLinks(message)
  const isJson = request.responseFormat !== undefined && request.responseFormat.type !== 'text'
  return {
    status,
    answer: isJson && status === 'completed' ? unwrapJsonReply(text) : text,
    ...(request.answerContract !== undefined && { finalAnswer: unwrapJsonReply(text) }),
    ...(errorCode && { errorCode }),
  }
}

/** Builds the record of a run that is over, or that waits for tools of the program. */
export const recordOf = (
  session: AutomateRunSession,
  outcome: RunOutcome,
  { appVersion, backend, modelName }: RecordOrigin,
): AutomateRunRecord => {
  const { requestId, request, startedAt, resumeToken } = session
  const now = Date.now()
  const report = outcome.kind === 'ended' ? outcome.report : null
  return {
    schemaVersion: 1,
    requestId,
    ...(request.taskId !== undefined && { taskId: request.taskId }),
    mode: request.mode,
    startedAt: new Date(startedAt).toISOString(),
    completedAt: new Date(now).toISOString(),
    durationMs: now - startedAt,
    model: report?.modelName ?? modelName ?? 'unknown',
    appVersion,
    backend,
    usage: report?.usage ?? null,
    ...answerOf(session, outcome),
    ...(outcome.kind === 'tool-calls' && { toolCalls: outcome.calls, resumeToken }),
    ...diagnosticsOf(session, report?.trace ?? []),
  }
}

/** 422 for a run that failed: clients repeat a request after a 500, and would do everything once more. */
export const httpStatusOf = ({ status }: AutomateRunRecord): number =>
  status === 'completed' || status === AWAITING_TOOL_RESULTS ? 200 : 422

/** The reason in the form in which clients look for it; null for a run that didn't fail. */
export const failureOf = (record: AutomateRunRecord) => {
  if (httpStatusOf(record) === 200) return null
  const { answer, status, errorCode } = record
  return {
    message: answer || `The run ended with status ${status}`,
    type: 'run_failed',
    code: errorCode ?? status,
  }
}
