import { isInitiated, publish, type TopicPayload, type WindowTopic } from '#shared/events'
import { bridge } from './bridge.ts'

/**
 * Publishes on this window's bus what other windows announced on theirs. An event that this window
 * started itself comes back with its own identifier and is dropped. Returns one removal for each topic.
 */
export const relayRendererEventsToLocalBus = (
  topics: readonly WindowTopic[],
  initiatorRef: { readonly current: string },
): (() => void)[] =>
  topics.map((topic) =>
    bridge().on(topic, (payload) => {
      if (isInitiated(payload) && payload.initiator !== initiatorRef.current)
        publish<WindowTopic>(topic, payload as unknown as TopicPayload<WindowTopic>)
    }),
  )
