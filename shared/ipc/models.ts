import type { GenAIModelConfig } from '#shared/cloud'
import type {
  DeviceCapabilities,
  KvCacheType,
  LlamaBuildUpdate,
  ModelLoadUpdate,
  WorkflowCapability,
} from '#shared/models'

/** The best model of a family for this computer. */
export interface ModelRecommendation {
  readonly name: string
  readonly modelFamily: string
  /** How much it can hold here, in tokens. */
  readonly tokens: number
  readonly cacheType: KvCacheType
  readonly fits: boolean
}

/** What the cloud offers for this computer, and what its owner chose. */
export interface ModelCatalogue {
  readonly models: readonly GenAIModelConfig[]
  readonly preferredModelName: string | null
}

interface ModelRequests {
  'models-capabilities': () => DeviceCapabilities
  'models-workflow-capability': () => WorkflowCapability
  /** False when the cloud offers no model for this computer. */
  'models-is-offered': () => boolean
  /** Has the cloud asked once more which models there are, and tells whether one is offered now. */
  'models-ask-again': () => boolean
  /** The model that would run now: is it here, and is there room for it? */
  'models-is-downloaded': () => boolean
  'models-fits-on-disk': () => boolean
  'models-chosen-name': () => string
  /** Models that are here, by the catalogue's names. */
  'models-downloaded-names': () => readonly string[]
  'models-recommended': () => readonly ModelRecommendation[]
  /** Where models are kept, in MiB; null when the system doesn't tell. */
  'models-free-space': () => number | null
  'models-delete': (modelName: string) => boolean
  /** Deletes every model. */
  'models-clear-cache': () => boolean
  /** Clears the notes of how well models perform. */
  'models-clear-metrics': () => boolean
  /** Shows the file to the person, or tells where it is when nothing can show it; null without a file. */
  'models-show-metrics': () => { readonly path: string; readonly isShown: boolean } | null
}

interface ModelMessagesToMain {
  /** Whenever one of the two changed, and at every start: without it no model runs. */
  'models-catalogue': (catalogue: ModelCatalogue) => void
  'models-download': (modelName: string) => void
  /** Every download when no model is named. */
  'models-cancel-download': (modelName?: string) => void
  /** The model that would run now. */
  'models-download-for-texts': () => void
  /** Fetches the model for workflows; ignored where none can run. */
  'models-download-for-workflows': () => void
  /** Ends everything that a model does on this computer, and frees its memory. */
  'models-stop': () => void
}

interface ModelMessagesToWindows {
  'models-load-update': (update: ModelLoadUpdate) => void
  /** How far a download for workflows has come. */
  'models-workflow-load-update': (update: ModelLoadUpdate) => void
  'models-build-update': (update: LlamaBuildUpdate) => void
  'models-deleted': (modelName: string) => void
  'models-cache-cleared': () => void
}

interface ModelMessagesToMainWindow {
  /** Asks for `models-catalogue`, as new as the cloud has it. */
  'models-catalogue-wanted': () => void
}

export interface ModelChannels {
  requests: ModelRequests
  toMain: ModelMessagesToMain
  toWindows: ModelMessagesToWindows
  toMainWindow: ModelMessagesToMainWindow
}
