import { useEffect } from 'react'
import { getOnLineStatus } from '#renderer/design-system/hooks'
import { onRendererEvent, pageValues } from '#renderer/messaging'
import { cloud } from '#renderer/session'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { TAVICOR_ACCESS_TOKEN_STORE } from '#shared/session'
import { AnalyticsService } from './analytics-service.ts'
import { type TrackingHandler, useAnalyticsTrackingStore } from './tracking-store.ts'

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined)

const analyticsService = new AnalyticsService({
  usage: () => cloud().usage,
  isOnline: getOnLineStatus,
  isSignedIn: () => sessionStorage.getItem(TAVICOR_ACCESS_TOKEN_STORE) !== null,
})

const relay = () => {
  const trackEvent: TrackingHandler = (featureName, { deviceTypeId, locale }) =>
    analyticsService.trackFeature({
      featureName,
      deviceTypeId: textOf(deviceTypeId),
      locale: textOf(locale),
    })
  const { addEventHandler, removeEventHandler } = useAnalyticsTrackingStore.getState()

  analyticsService.start()
  addEventHandler(trackEvent)
  return together(
    onRendererEvent('usage-event', ({ eventName, data }) => void trackEvent(eventName, data)),
    subscribe('analyticsTrackEvent', ({ eventName, data }) => void trackEvent(eventName, data)),
    onRendererEvent('usage-feature-used', (use) => void analyticsService.trackFeature(use)),
    onRendererEvent('usage-text-generated', (use) => void analyticsService.trackTextGeneration(use)),
    () => removeEventHandler(trackEvent),
    () => analyticsService.destroy(),
  )
}

/** Queues what this window and the others report. Only what people installed reports anything. */
export const useUsageRelay = (): void =>
  useEffect(() => {
    const { IsPackaged, isAnalyticsDisabled } = pageValues()
    return IsPackaged && !isAnalyticsDisabled ? relay() : undefined
  }, [])
