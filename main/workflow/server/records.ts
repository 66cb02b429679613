import type { LlamaBuilds, LoadHistory } from '#main/model-runtime/builds'
import type { AiWorkflowsSignal } from '#main/model-runtime/context'
import type { MemoryPools } from '#main/model-runtime/memory'
import type { ServerStartParts } from '#main/model-runtime/start'
import type { ModelDescriptor } from '#shared/models'

/** The standard one puts conversations aside and comes back to them; the long one holds a longer one instead. */
export type MemoryMode = 'standard' | 'long'

export interface SharedServerParts extends ServerStartParts {
  /** Gives the folder of the model's files, once they are here. */
  readonly bringModel: (model: ModelDescriptor) => Promise<string>
  readonly modelName: (model: ModelDescriptor) => string
  readonly builds: LlamaBuilds
  readonly pools: MemoryPools
  readonly loadHistory: LoadHistory
  readonly aiWorkflowsSignal: AiWorkflowsSignal
}
