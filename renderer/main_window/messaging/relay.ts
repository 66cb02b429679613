import { publish, type Topic, type TopicPayload } from '#shared/events'
import { bridge } from './bridge.ts'

const initiatorOf = (payload: unknown): unknown =>
  typeof payload === 'object' && payload !== null && 'initiator' in payload ? payload.initiator : undefined

/**
 * Publishes on this window's bus what other windows announced on theirs. An event that this window
 * started itself comes back with its own identifier and is dropped. Returns one removal for each topic.
 */
export const relayRendererEventsToLocalBus = (
  topics: readonly Topic[],
  initiatorRef: { readonly current: string },
): (() => void)[] =>
  topics.map((topic) =>
    bridge().on(topic, (payload) => {
      const initiator = initiatorOf(payload)
      if (initiator === undefined || initiator === initiatorRef.current) return
      publish<Topic>(topic, payload as TopicPayload<Topic>)
    }),
  )
