/** What the assistant's worker and its owner say to each other. */
export type * from './protocol.ts'
