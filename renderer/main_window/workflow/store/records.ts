import type { PanelContextValue } from '#renderer/context'
import type { WorkflowDisplayContext, WorkflowStartRequest, WorkflowStatusUpdate } from '#shared/workflow'

/** What somebody asked for in the turn that is shown now. */
export interface WorkflowUserInput
  extends Pick<
    WorkflowStartRequest,
    'selectedSkillIds' | 'selectedMcpServerIds' | 'projectId' | 'pastedTexts'
  > {
  readonly goal: string
  /** The run goes on with a conversation. */
  readonly continuation: boolean
  readonly continueFromSessionId?: string
  /** When the turn began, in milliseconds since 1970. */
  readonly timestamp: number
  readonly context?: WorkflowDisplayContext
  /** Where the context was to come from. */
  readonly chosenContext?: PanelContextValue | null
}

/** Stands in the place of a status as long as there was none. */
export const inactiveStatus: WorkflowStatusUpdate = {
  requestId: 'inactive-request-id',
  status: 'terminated',
  timestamp: 0,
}

/** What somebody wrote into calls that wait for their consent. */
export interface ApprovalDraft {
  readonly requestId: string
  /** For each call the texts of its arguments, by their names. */
  readonly calls: readonly Readonly<Record<string, string>>[]
}
