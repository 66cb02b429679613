import type { InferenceProviderType, LlamaBackendInfo, LlamaEndpoint } from '#shared/models'
import type { ChatMessage, InferenceStatusUpdate, TextTaskResult, TextTaskType } from '#shared/text-tasks'

/** What the model is to write. */
export interface GenerationParams {
  /** The last message of the user. */
  readonly prompt: string
  readonly systemPrompt?: string
  readonly taskType: TextTaskType
  /** The whole conversation, when there is one: it goes to the model as it is. */
  readonly messages?: readonly ChatMessage[]
  readonly enableThinking?: boolean
}

/** The model and its server, which the owner has started. */
export interface InferenceBackend {
  readonly providerType: InferenceProviderType
  readonly modelType: string
  readonly modelPath: string
  readonly executionProvider: string
  readonly llamaEndpoint: LlamaEndpoint
  readonly backendInfo: LlamaBackendInfo
  /** In tokens. */
  readonly slotContextSize: number
}

export type InferenceRequest =
  | {
      readonly type: 'initialize'
      readonly verbose: boolean
      /** Where it is noted how well the model does, if it is measured. */
      readonly cacheDir: string
      readonly isMeasured: boolean
      readonly backend: InferenceBackend
    }
  /** One at a time: the owner waits until the last one has ended. Its events repeat the id. */
  | {
      readonly type: 'generate'
      readonly generationId: string
      readonly isMeasured: boolean
      readonly params: GenerationParams
    }
  | { readonly type: 'stop' }
  /** Lets go of everything; the owner then ends the process. */
  | { readonly type: 'terminate' }

/** How a generation goes. The last three end it. */
export type InferenceEvent =
  | { readonly status: 'start' }
  | { readonly status: 'update'; readonly text: string; readonly taskType?: TextTaskType }
  /** With an interruption the text is only what had been written when the server was lost. */
  | ({ readonly status: 'complete'; readonly interruption?: string } & TextTaskResult)
  | { readonly status: 'stopped' }
  | { readonly status: 'error'; readonly message: string }

export type InferenceMessage =
  /** Once, before anything else. */
  | { readonly type: 'ready' }
  | { readonly type: 'status'; readonly update: InferenceStatusUpdate }
  | { readonly type: 'event'; readonly generationId: string; readonly event: InferenceEvent }
