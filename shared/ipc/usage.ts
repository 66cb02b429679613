import type { FeatureUsageEvent, TextGenerationUsageEvent, WorkflowFeedback } from '#shared/cloud'

/** A feature that was used; who, where and when is added by whoever queues it. */
export type FeatureUse = Pick<FeatureUsageEvent, 'featureName' | 'additionalMetrics'> &
  Partial<Pick<FeatureUsageEvent, 'deviceTypeId' | 'locale'>>

export type TextGenerationUse = Omit<TextGenerationUsageEvent, 'applicationVersion'>

/** Something happened that is known by its name alone. */
export interface NamedEvent {
  readonly eventName: string
  readonly data: Readonly<Record<string, unknown>>
}

export interface FeedbackOutcome {
  readonly requestId: string
  readonly operation: 'create' | 'details'
  readonly succeeded: boolean
  /** The id of feedback that was just created. */
  readonly feedbackId?: string
}

/** What somebody adds to their opinion of a run. */
export interface FeedbackDetails {
  readonly text?: string
  /** Their request, and which tools the assistant used for it. */
  readonly includesRun: boolean
}

/** What people think of what the assistant did last. */
interface UsageRequests {
  /** Answers with the id by which more can be told; null when it could not be noted. */
  'usage-rate-run': (isPositive: boolean) => string | null
  'usage-describe-rating': (feedbackId: string, details: FeedbackDetails) => boolean
}

/** The main window alone talks to the analytics service; this process hands it what the others report. */
interface UsageMessagesToMainWindow {
  'usage-event': (event: NamedEvent) => void
  /** Answered by `usage-feedback-outcome`, and so is the next. */
  'usage-create-feedback': (order: { requestId: string; request: WorkflowFeedback }) => void
  'usage-describe-feedback': (order: {
    requestId: string
    feedbackId: string
    request: WorkflowFeedback
  }) => void
}

interface UsageMessagesToMain {
  'usage-feedback-outcome': (outcome: FeedbackOutcome) => void
  /** Whether the user has models and workflows note how well they perform. */
  'usage-metrics-switched': (isOn: boolean) => void
}

export interface UsageChannels {
  requests: UsageRequests
  toMain: UsageMessagesToMain
  toMainWindow: UsageMessagesToMainWindow
}
