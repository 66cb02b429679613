/** What Norvanta learns about its use: events, feedback, and whether performance is noted. */
export { useAnalyticsTrackingStore } from './tracking-store.ts'
export { useAnalytics } from './use-analytics.ts'
