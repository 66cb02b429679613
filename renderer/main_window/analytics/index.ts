/** What Norvanta learns about its use: events, feedback, and whether performance is noted. */
export { /** @public */ useAnalyticsTrackingStore } from './tracking-store.ts'
export { useFeedbackRelay } from './use-feedback-relay.ts'
export { useMetricsFlagSync } from './use-metrics-flag-sync.ts'
export { useUsageRelay } from './use-usage-relay.ts'
