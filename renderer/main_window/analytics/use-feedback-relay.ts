import { useEffect } from 'react'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { cloud } from '#renderer/session'
import type { FeedbackOutcome } from '#shared/ipc'
import { together } from '#shared/lib'

type Outcome = Pick<FeedbackOutcome, 'succeeded' | 'feedbackId'>

/** Whatever comes of it, the main process hears of it: it waits for the outcome. */
const answer = async (
  request: Pick<FeedbackOutcome, 'requestId' | 'operation'>,
  outcome: Promise<Outcome>,
) => {
  const { succeeded, feedbackId } = await outcome.catch((): Outcome => ({ succeeded: false }))
  sendFromRenderer('usage-feedback-outcome', { ...request, succeeded, ...(feedbackId && { feedbackId }) })
}

/** Hands on what people say about a workflow, for the main process. */
export const useFeedbackRelay = (): void =>
  useEffect(() => {
    return together(
      onRendererEvent('usage-create-feedback', ({ requestId, request }) => {
        const created = cloud().usage.createWorkflowFeedback(request)
        const outcome = created.then(({ resultType, data }) => ({
          succeeded: resultType === 'Ok',
          feedbackId: data?.id,
        }))
        void answer({ requestId, operation: 'create' }, outcome)
      }),
      onRendererEvent('usage-describe-feedback', ({ requestId, feedbackId, request }) => {
        const updated = cloud().usage.updateWorkflowFeedbackDetails(feedbackId, request)
        const outcome = updated.then(({ resultType }) => ({ succeeded: resultType === 'Ok' }))
        void answer({ requestId, operation: 'details' }, outcome)
      }),
    )
  }, [])
