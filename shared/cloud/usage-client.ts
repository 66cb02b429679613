import type { RestClient } from './rest/index.ts'
import {
  type FeatureUsageEvent,
  type TextGenerationUsageEvent,
  usageEndpoints,
  type WorkflowFeedback,
} from './usage.ts'

/** The calls of the analytics service. Its client is one for that service's address. */
export class UsageClient {
  readonly #rest: RestClient

  constructor(rest: RestClient) {
    this.#rest = rest
  }

  trackFeatureUsage = (event: FeatureUsageEvent) => this.#rest.call(usageEndpoints.trackFeatureUsage, event)

  trackBatchFeatureUsage = (events: FeatureUsageEvent[]) =>
    this.#rest.call(usageEndpoints.trackBatchFeatureUsage, { events })

  trackTextGenerationUsage = (event: TextGenerationUsageEvent) =>
    this.#rest.call(usageEndpoints.trackTextGenerationUsage, event)

  trackBatchTextGenerationUsage = (events: TextGenerationUsageEvent[]) =>
    this.#rest.call(usageEndpoints.trackBatchTextGenerationUsage, { events })

  createWorkflowFeedback = (feedback: WorkflowFeedback) =>
    this.#rest.call(usageEndpoints.createWorkflowFeedback, feedback)

  updateWorkflowFeedbackDetails = (feedbackId: string, details: WorkflowFeedback) =>
    this.#rest.call(usageEndpoints.updateWorkflowFeedbackDetails, details, { feedbackId })
}
