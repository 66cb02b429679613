/** The bus on which the parts of one process tell each other what happened. It never leaves the process. */
export { isInitiated, publish, relayLocalEventsToRendererBus, subscribe } from './bus.ts'
export type { Topic, TopicPayload } from './topics.ts'
