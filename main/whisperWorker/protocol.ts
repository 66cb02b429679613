import type { WhisperLoadUpdate, WhisperUtterance } from '#shared/speech'

/** Where the server is, and what it is told before it listens. */
export interface WhisperContext {
  readonly endpoint: { readonly host: string; readonly port: number }
  /** Without a region: "en". */
  readonly language: string
  readonly prompt?: string
  readonly vocabulary: readonly string[]
}

/** What the owner asks for. Each is taken up when it arrives, also while an utterance is written down. */
export type WhisperRequest =
  | ({ readonly type: 'initialize' } & WhisperContext)
  /** The next utterance goes there; one whose server died meanwhile is sent again. */
  | ({ readonly type: 'change-context' } & WhisperContext)
  | { readonly type: 'listen' }
  | ({ readonly type: 'transcribe' } & WhisperUtterance)
  | { readonly type: 'stop'; readonly isInterrupted: boolean }

export type WhisperMessage =
  /** Once, before anything else. */
  | { readonly type: 'ready' }
  /** After "initialize"; the one with the status "ready" ends it. */
  | { readonly type: 'load-update'; readonly update: WhisperLoadUpdate }
  | { readonly type: 'started' }
  | { readonly type: 'partial'; readonly text: string }
  | { readonly type: 'final'; readonly text: string; readonly typeOutput: boolean }
  /** The owner starts the server again and answers with "change-context". */
  | { readonly type: 'server-unavailable'; readonly message: string }
  | { readonly type: 'error'; readonly message: string }
