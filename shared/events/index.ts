import * as bus from './bus.ts'
import type { WindowTopic } from './topics.ts'

/** The bus on which the parts of one window tell each other what happened. It never leaves the window. */
export const { publish, subscribe }: bus.Bus<WindowTopic> = bus
export { isInitiated, relayLocalEventsToRendererBus } from './bus.ts'
export type { TopicPayload, WindowTopic } from './topics.ts'
