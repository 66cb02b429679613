import type { WhisperLoadUpdate, WhisperUtterance } from '#shared/speech'
import type { WhisperEndpoint } from './server/index.ts'

/** Where the server is, and what it is told before it listens. */
export interface WhisperContext {
  readonly endpoint: WhisperEndpoint
  /** Without a region: "en". */
  readonly language: string
  readonly prompt?: string
  readonly vocabulary: readonly string[]
}

/** What the worker has to know of an utterance; what becomes of it is told with its id. */
export type TranscriptionOrder = Pick<WhisperUtterance, 'audio' | 'typeCommands' | 'isDictationMode'> & {
  readonly utteranceId: string
}

/** What the owner asks for. Each is taken up when it arrives, also while an utterance is written down. */
export type WhisperRequest =
  | ({ readonly type: 'initialize' } & WhisperContext)
  /** The next utterance goes there; one whose server died meanwhile is sent again. */
  | ({ readonly type: 'change-context' } & WhisperContext)
  | { readonly type: 'listen' }
  | ({ readonly type: 'transcribe' } & TranscriptionOrder)
  /** Interrupted, nothing more is told of what was said before. */
  | { readonly type: 'stop'; readonly isInterrupted: boolean }

export type WhisperMessage =
  /** Once, before anything else. */
  | { readonly type: 'ready' }
  /** After "initialize"; the one with the status "ready" ends it. */
  | { readonly type: 'load-update'; readonly update: WhisperLoadUpdate }
  | { readonly type: 'started'; readonly utteranceId: string }
  /** Ready to be typed after other texts; empty when nobody spoke. */
  | { readonly type: 'final'; readonly utteranceId: string; readonly text: string }
  /** The owner starts the server again and answers with "change-context". */
  | { readonly type: 'server-unavailable'; readonly message: string }
  | { readonly type: 'error'; readonly utteranceId?: string; readonly message: string }
