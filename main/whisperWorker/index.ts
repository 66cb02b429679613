/** What the worker that writes down live dictation and its owner say to each other. */
export type { WhisperContext, WhisperMessage, WhisperRequest } from './protocol.ts'
export { WhisperServerProvider } from './server/index.ts'
export { isWhisperLost, writeDown } from './write-down.ts'
