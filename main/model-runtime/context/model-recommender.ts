import { stat } from 'node:fs/promises'
import { createLogger } from '#main/node'
import type { GenAIModelConfig } from '#shared/cloud'
import type { ModelRecommendation } from '#shared/ipc'
import type { LlamaBuilds } from '../builds/index.ts'
import { detectDeviceCapabilities } from '../device/index.ts'
import {
  type InferenceMemoryPool,
  LLAMA_VISION_RUNTIME_MIB,
  leavesTablesMapped,
  type MemoryPools,
  readMemory,
} from '../memory/index.ts'
import { lazyReadTensorMb } from './lazy-reads.ts'
import { type MeasuredModel, recommendModelPerFamily } from './recommend-per-family.ts'

const logger = createLogger('[ModelRecommender]')

/** Where a model's files are, or would be. */
export interface LocalModelFiles {
  readonly modelPath: string
  /** What lets the model see pictures. */
  readonly projectorPath: string | null
}

type Pool = Pick<InferenceMemoryPool, 'kind' | 'unified' | 'totalMb'>

export interface ModelRecommenderOptions {
  readonly builds: LlamaBuilds
  readonly pools: MemoryPools
  readonly server: { getEstimatedFootprintMb(): number }
}

const sizeMb = async (path: string): Promise<number> => (await stat(path)).size / 1024 ** 2

const measure = async (
  { modelPath, projectorPath }: LocalModelFiles,
  areTablesMapped: boolean,
): Promise<MeasuredModel['localSizes']> => {
  try {
    const fileMb = await sizeMb(modelPath)
    return {
      modelSizeMb: Math.max(0, fileMb - (areTablesMapped ? await lazyReadTensorMb(modelPath) : 0)),
      visionMb: projectorPath ? (await sizeMb(projectorPath)) + LLAMA_VISION_RUNTIME_MIB : 0,
    }
  } catch {
    return null
  }
}

/** Tells which models of the catalogue suit this computer. */
export class ModelRecommender {
  readonly #options: ModelRecommenderOptions

  constructor(options: ModelRecommenderOptions) {
    this.#options = options
  }

  /** `filesOf` tells where a model's files are; null for a model without a usable address. */
  async recommendModelsForThisDevice(
    models: readonly GenAIModelConfig[],
    filesOf: (model: GenAIModelConfig) => Promise<LocalModelFiles | null>,
  ): Promise<readonly ModelRecommendation[]> {
    const { builds, pools, server } = this.#options
    const capabilities = await detectDeviceCapabilities()
    const { ramMb } = capabilities
    const [candidate] = builds.resolveLaunchCandidates(capabilities, await builds.detectGpuVendors())
    const pool: Pool = candidate
      ? await pools.detectInferenceMemoryPool(candidate, ramMb)
      : { kind: 'system', unified: true, totalMb: ramMb }
    const measured = await Promise.all(
      models.map(async (model) => {
        const files = await filesOf(model)
        return { ...model, localSizes: files && (await measure(files, leavesTablesMapped(pool))) }
      }),
    )
    const currentFootprintMb = server.getEstimatedFootprintMb()
    const reading = readMemory()
    const recommended = recommendModelPerFamily(measured, {
      pool,
      totalMb: ramMb,
      reading,
      currentFootprintMb,
    })
    const list = recommended.map(
      ({ modelFamily, name, tokens, cacheType }) =>
        `${modelFamily || '?'}: ${name} (${tokens} tokens, KV ${cacheType})`,
    )
    logger.info(
      `Recommended models: ${list.join('; ') || 'none'} on a ${pool.kind}${pool.unified ? '/unified' : ''} pool of ${Math.round(pool.totalMb)} MiB, ${Math.round(reading.availableMb)} MiB available + ${Math.round(currentFootprintMb)} MiB held by the running server`,
    )
    return recommended
  }
}
