/** How a running `whisper-server` is asked what somebody said: for the worker and the main process alike. */
export { encodeWav } from './encode-wav.ts'
export { describeServerError, postInference, type WhisperEndpoint } from './post-inference.ts'
export { WhisperServerProvider } from './whisper-server-provider.ts'
