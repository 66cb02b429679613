import type { Attachment } from '#shared/files'
import type { WorkflowDisplayContext, WorkflowStatusUpdate, WorkflowStep } from '#shared/workflow'

/** What somebody asked for in the turn that is shown now. */
export interface WorkflowUserInput {
  readonly goal: string
  /** It goes on with a conversation. */
  readonly continuation: boolean
  readonly continueFromSessionId?: string
  /** When the turn began, in milliseconds since 1970. */
  readonly timestamp: number
  readonly context?: WorkflowDisplayContext
}

/** An earlier question of the conversation, and what came of it. */
export interface PanelHistoryTurn {
  readonly prompt: string
  readonly steps: readonly WorkflowStep[]
  /** In milliseconds since 1970. */
  readonly timestamp: number
  readonly reply?: string
  readonly attachments?: readonly Attachment[]
  readonly context?: WorkflowDisplayContext
}

/** Stands in the place of a status as long as there was none. */
export const inactiveStatus: WorkflowStatusUpdate = {
  requestId: 'inactive-request-id',
  status: 'terminated',
  timestamp: 0,
}
