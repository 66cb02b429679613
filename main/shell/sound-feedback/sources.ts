/** Where a run of an AI workflow stands. */
export interface WorkflowRunUpdate {
  readonly requestId: string
  readonly status: string
  readonly stoppedByUser?: boolean
  readonly terminationReason?: string
}

/** A question or an approval that a run waits for. */
interface WorkflowAttention {
  readonly timestamp: number | string
}

/** The events of runs that can be heard, by their channel. */
interface AudibleEvents {
  'workflow-status': WorkflowRunUpdate
  'workflow-error': WorkflowRunUpdate
  'workflow-question': WorkflowAttention
  'workflow-tool-approval': WorkflowAttention
}

/** Anything that the workflows report; most of it makes no sound. */
export interface WorkflowReport {
  readonly channel: string
  readonly runId: string
  readonly payload?: unknown
}

/** The workflows, as far as the sounds follow them. */
export interface WorkflowReports {
  observe(listener: (event: WorkflowReport) => void): () => void
  getRuntimeInfo(): { readonly activeRequestId?: string | null }
}

export const isEventOf = <Channel extends keyof AudibleEvents>(
  event: WorkflowReport,
  ...channels: readonly Channel[]
): event is WorkflowReport & { channel: Channel; payload: AudibleEvents[Channel] } =>
  (channels as readonly string[]).includes(event.channel)

/** How something that was typed, pressed or clicked for the person went. */
export interface OutputResult {
  readonly success: boolean
  readonly error?: string
  /** The operation that was done: "type-text", for one. */
  readonly messageType?: string
}

/** The keyboard and mouse of this computer, as far as the sounds follow them. */
export interface OutputResults {
  onOperationComplete(listener: (result: OutputResult) => void): () => void
}
