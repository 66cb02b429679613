import type { Marks } from '#shared/consent'
import type { ChosenSkill } from '#shared/extensions'
import type { Attachment } from '#shared/files'
import type { LlamaBackendInfo } from '#shared/models'

/** One step of a plan that the assistant made for a workflow. */
export interface WorkflowPlanEntry {
  readonly stepId: string
  readonly title: string
  readonly message?: string
  readonly toolName?: string
}

/** One message between the assistant's model and its tools. */
export interface ModelTraceEntry {
  readonly role: 'system' | 'user' | 'assistant' | 'tool'
  readonly content: string
  readonly reasoning?: string
  readonly toolCalls?: readonly { readonly id?: string; readonly name: string; readonly args: unknown }[]
  readonly toolCallId?: string
  readonly name?: string
  /** Marks that the call has left in the conversation, by which the assistant's next calls are judged. */
  readonly marks?: readonly Marks[]
}

export interface AiHistoryMessage {
  readonly id: string
  readonly role: 'user' | 'assistant' | 'system'
  readonly content: string
  readonly timestamp: string
  readonly taskType?: string
  readonly model?: string
  readonly reasoning?: string
  /** Files that came along with the prompt of a workflow. */
  readonly attachments?: readonly Attachment[]
  readonly context?: unknown
}

export interface WorkflowSessionMetadata {
  /** The id of the run or the recording. */
  readonly requestId?: string
  /** As people see it. */
  readonly workflowGoal?: string
  /** As the assistant got it, where that differs. */
  readonly workflowAgentGoal?: string
  readonly workflowPlan?: readonly WorkflowPlanEntry[]
  readonly modelTrace?: readonly ModelTraceEntry[]
  readonly contentItems?: readonly unknown[]
  readonly workflowSteps?: readonly unknown[]
  /** A recording that went on after its last step that is kept. */
  readonly isCut?: true
  /** Which ones it has taken up. */
  readonly skills?: readonly ChosenSkill[]
}

export interface AiHistoryMetadata extends WorkflowSessionMetadata, Partial<LlamaBackendInfo> {
  readonly schemaVersion: 1
  /** Missing when nobody was signed in. */
  readonly userId?: string
  readonly appVersion?: string
  readonly platform?: string
  readonly osVersion?: string
  readonly arch?: string
  readonly locale?: string
  readonly source?: AiHistorySource
  readonly model?: string
  readonly taskType?: string
  readonly taskContext?: unknown
  readonly projectId?: string
}

/** A text task, or the run or recording of a workflow. */
export type AiHistorySource = 'inference' | 'workflow'

/** What somebody had the assistant do. Times are ISO 8601 in UTC, so they compare as texts. */
export interface AiHistorySession {
  readonly id: string
  readonly title: string
  /** Oldest first. */
  readonly messages: readonly AiHistoryMessage[]
  readonly createdAt: string
  readonly updatedAt: string
  readonly source: AiHistorySource
  readonly isComplete: boolean
  readonly model?: string
  /** Kept however many sessions there are. */
  readonly favorite?: boolean
  /** When the person last saw its newest result. */
  readonly lastViewedAt?: string
  readonly lastResultAt?: string
  readonly metadata: AiHistoryMetadata
}

/** A session as lists show it. */
export interface AiHistorySessionSummary {
  readonly id: string
  readonly title: string
  readonly source: AiHistorySource
  readonly taskType?: string
  readonly createdAt: string
  readonly updatedAt: string
  readonly isComplete: boolean
  readonly favorite: boolean
  readonly messageCount: number
  readonly preview: string
  readonly hasPlan: boolean
  readonly projectId?: string
  readonly unread: boolean
}

export interface AiHistoryFilter {
  readonly source?: AiHistorySource
  readonly taskType?: string
  readonly favoritesOnly?: boolean
  readonly projectId?: string
}

export interface AiHistoryQuery extends AiHistoryFilter {
  readonly offset: number
  readonly limit: number
  /** Looked for in titles and messages. */
  readonly query?: string
}

export interface AiHistoryPage {
  readonly items: readonly AiHistorySessionSummary[]
  /** How many pass the filter. */
  readonly total: number
  readonly offset: number
  readonly limit: number
}

export interface ProjectChatStats {
  readonly chatCount: number
  readonly unreadCount: number
  readonly lastChatAt: string
}

/** Whether a project's session has a result that the person hasn't seen. */
export const isAiHistorySessionUnread = ({
  metadata,
  lastResultAt,
  lastViewedAt = '',
}: Pick<AiHistorySession, 'metadata' | 'lastResultAt' | 'lastViewedAt'>): boolean =>
  Boolean(metadata.projectId) && lastResultAt !== undefined && lastResultAt > lastViewedAt
