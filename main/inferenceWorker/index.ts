/** What the worker that writes texts and its owner say to each other. */
export type {
  GenerationParams,
  InferenceBackend,
  InferenceEvent,
  InferenceMessage,
  InferenceRequest,
} from './protocol.ts'
