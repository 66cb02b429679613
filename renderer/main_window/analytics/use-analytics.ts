import { useFeedbackRelay } from './use-feedback-relay.ts'
import { useMetricsFlagSync } from './use-metrics-flag-sync.ts'
import { useUsageRelay } from './use-usage-relay.ts'

/** Passes on what is learned about the use of Norvanta, as far as the user and the build allow it. */
export const useAnalytics = (): void => {
  useUsageRelay()
  useFeedbackRelay()
  useMetricsFlagSync()
}
