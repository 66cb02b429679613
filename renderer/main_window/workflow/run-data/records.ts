import type { Attachment } from '#shared/files'
import type { ContentLedgerItem, WorkflowDisplayContext, WorkflowStep } from '#shared/workflow'

/** A saved text that a step has written or used, as the step shows it. */
export interface StepContentRef extends Pick<ContentLedgerItem, 'text' | 'truncated' | 'fullLength'> {
  /** Missing when the text was never saved. */
  readonly id?: string
  readonly role: 'produced' | 'consumed'
  readonly kind: ContentLedgerItem['kind']
  readonly label?: string
}

/** A step with the texts that belong to it. */
export interface ShownStep extends WorkflowStep {
  readonly contentRefs?: readonly StepContentRef[]
}

/** An earlier question of a conversation, and what came of it. */
export interface PanelHistoryTurn {
  readonly prompt: string
  readonly steps: readonly ShownStep[]
  /** In milliseconds since 1970. */
  readonly timestamp: number
  readonly reply?: string
  readonly attachments?: readonly Attachment[]
  readonly context?: WorkflowDisplayContext
}
