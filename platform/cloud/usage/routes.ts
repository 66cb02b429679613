import { z } from 'zod'
import {
  type FeatureUsageEvent,
  type TextGenerationUsageEvent,
  usageEndpoints,
  type WorkflowFeedback,
} from '#shared/cloud'
import { Refusal } from '../http/index.ts'
import type { UserApi } from '../session/index.ts'
import type { Feedback } from './feedback.ts'

const shared = {
  eventDate: z.iso.datetime(),
  deviceTypeId: z.string(),
  locale: z.string(),
  featureName: z.string().min(1),
  applicationVersion: z.string(),
}
const featureEvent = z.object({
  ...shared,
  additionalMetrics: z.record(z.string(), z.string()).optional(),
}) satisfies z.ZodType<FeatureUsageEvent>
const textEvent = z.object({
  ...shared,
  inputType: z.string(),
  outputCharacterCount: z.number(),
  outputWordCount: z.number(),
  platform: z.string(),
  architecture: z.string(),
  modelName: z.string(),
}) satisfies z.ZodType<TextGenerationUsageEvent>

const content: z.ZodType<WorkflowFeedback> = z.record(z.string(), z.unknown())

/** The analytics service. It takes every event, but on this computer nobody evaluates them. */
export const addUsageRoutes = (api: UserApi, feedback: Feedback): void => {
  const taken = () => ({})
  api.answer(usageEndpoints.trackFeatureUsage, featureEvent, taken)
  api.answer(usageEndpoints.trackBatchFeatureUsage, z.object({ events: z.array(featureEvent) }), taken)
  api.answer(usageEndpoints.trackTextGenerationUsage, textEvent, taken)
  api.answer(usageEndpoints.trackBatchTextGenerationUsage, z.object({ events: z.array(textEvent) }), taken)

  api.answer(usageEndpoints.createWorkflowFeedback, content, (request, { accountId }) =>
    feedback.create(accountId, request),
  )
  api.answer(usageEndpoints.updateWorkflowFeedbackDetails, content, async (details, user, params) => {
    const updated = await feedback.update(user.accountId, params.feedbackId ?? '', details)
    if (!updated) throw new Refusal('This feedback is gone.', 404)
    return updated
  })
}
