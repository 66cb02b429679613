import { useEffect } from 'react'
import { sendFromRenderer } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { EnableMetrics } from '#shared/features'

/** Tells the main process whether performance may be noted for this user. */
export const useMetricsFlagSync = (): void => {
  const isOn = useCurrentUserStore(
    ({ currentUser, getUserFeatureFlags }) =>
      currentUser !== null && getUserFeatureFlags().includes(EnableMetrics),
  )
  useEffect(() => sendFromRenderer('usage-metrics-switched', isOn), [isOn])
}
