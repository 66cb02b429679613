import { create } from 'zustand'

export type TrackingHandler = (
  eventName: string,
  data: Readonly<Record<string, unknown>>,
) => void | Promise<void>

interface TrackingState {
  eventHandlers: readonly TrackingHandler[]
  addEventHandler(handler: TrackingHandler): void
  removeEventHandler(handler: TrackingHandler): void
  /** One handler after another, in the order in which they came. */
  trackEvent(eventName: string, data: Readonly<Record<string, unknown>>): Promise<void>
}

/** Lets any screen tell that something happened, without knowing who listens. */
export const useAnalyticsTrackingStore = create<TrackingState>()((set, get) => ({
  eventHandlers: [],
  addEventHandler: (handler) => set({ eventHandlers: [...get().eventHandlers, handler] }),
  removeEventHandler: (handler) =>
    set({ eventHandlers: get().eventHandlers.filter((one) => one !== handler) }),
  async trackEvent(eventName, data) {
    for (const handler of get().eventHandlers) await handler(eventName, data)
  },
}))
