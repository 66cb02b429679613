import type { Nothing } from './account.ts'
import { endpoint } from './rest/index.ts'

/** A feature was used. */
export interface FeatureUsageEvent {
  /** ISO 8601. */
  eventDate: string
  deviceTypeId: string
  locale: string
  featureName: string
  applicationVersion: string
  additionalMetrics?: Readonly<Record<string, string>>
}

/** A text was made by voice or by a model. It tells how much was written, never what. */
export interface TextGenerationUsageEvent {
  eventDate: string
  deviceTypeId: string
  locale: string
  featureName: string
  inputType: string
  outputCharacterCount: number
  outputWordCount: number
  platform: string
  architecture: string
  modelName: string
  applicationVersion: string
}

/** What people say about a run of a workflow, as whoever asked them put it together. */
export type WorkflowFeedback = Readonly<Record<string, unknown>>

/** Calls of the analytics service, which has an address of its own. */
export const usageEndpoints = {
  trackFeatureUsage: endpoint<FeatureUsageEvent, Nothing>('POST', '/api/track/feature-usage'),
  trackBatchFeatureUsage: endpoint<{ events: FeatureUsageEvent[] }, Nothing>(
    'POST',
    '/api/track/batch/feature-usage',
  ),
  trackTextGenerationUsage: endpoint<TextGenerationUsageEvent, Nothing>(
    'POST',
    '/api/track/text-generation-usage',
  ),
  trackBatchTextGenerationUsage: endpoint<{ events: TextGenerationUsageEvent[] }, Nothing>(
    'POST',
    '/api/track/batch/text-generation-usage',
  ),
  createWorkflowFeedback: endpoint<WorkflowFeedback, WorkflowFeedback & { id: string }>(
    'POST',
    '/api/workflow-feedback',
  ),
  updateWorkflowFeedbackDetails: endpoint<WorkflowFeedback, WorkflowFeedback>(
    'PUT',
    '/api/workflow-feedback/:feedbackId',
  ),
}
