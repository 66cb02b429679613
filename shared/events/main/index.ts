import * as bus from '../bus.ts'
import type { MainTopic } from '../topics.ts'

/** The bus on which the parts of the main process tell each other what happened. */
export const { publish, subscribe }: bus.Bus<MainTopic> = bus
export type { TopicPayload } from '../topics.ts'
