import { basename, join } from 'node:path'
import { createLogger, JsonFile, writeFileAtomic } from '#main/node'
import type { LlamaFlavorId, LoadNotice } from '#shared/models'

const logger = createLogger('[LlamaLoadHistory]')

export interface LoadRecord {
  readonly loads: number
  readonly lastLoadMs: number
  /** ISO 8601. */
  readonly lastLoadedAt: string
}

const GIB = 1024 ** 3
const LARGE_MODEL_BYTES = 6 * GIB
const SLOW_LOAD_MS = 45_000

const keyOf = (flavorId: LlamaFlavorId, modelPath: string) => `${flavorId}|${basename(modelPath)}`

/** Remembers how often each build has loaded each model, and how long it took. */
export class LoadHistory {
  readonly #path: string

  constructor(downloadedLlamaRoot: string) {
    this.#path = join(downloadedLlamaRoot, 'load-history.json')
  }

  async getLoadRecord(flavorId: LlamaFlavorId, modelPath: string): Promise<LoadRecord | null> {
    return (await this.#read())[keyOf(flavorId, modelPath)] ?? null
  }

  async recordLoad(flavorId: LlamaFlavorId, modelPath: string, ms: number): Promise<void> {
    const records = await this.#read()
    const key = keyOf(flavorId, modelPath)
    const record: LoadRecord = {
      loads: (records[key]?.loads ?? 0) + 1,
      lastLoadMs: Math.round(ms),
      lastLoadedAt: new Date().toISOString(),
    }
    try {
      await writeFileAtomic(this.#path, JSON.stringify({ ...records, [key]: record }, null, 2))
    } catch (error) {
      logger.warn('Could not record the load time:', error)
    }
  }

  async #read(): Promise<Partial<Record<string, LoadRecord>>> {
    const content = await new JsonFile(this.#path).read().catch(() => null)
    return typeof content === 'object' && content !== null ? { ...content } : {}
  }
}

/** What to tell before a model is loaded; `driverIssue` when a better build crashed in this run. */
export const assessLoadNotices = ({
  record,
  modelSizeBytes,
  modelName,
  driverIssue,
}: {
  readonly record: LoadRecord | null
  readonly modelSizeBytes: number
  readonly modelName: string
  readonly driverIssue: boolean
}): readonly LoadNotice[] => {
  const isSlow = modelSizeBytes >= LARGE_MODEL_BYTES || (record?.lastLoadMs ?? 0) >= SLOW_LOAD_MS
  const modelSizeGb = Math.round((10 * modelSizeBytes) / GIB) / 10
  return [
    ...(record ? [] : [{ kind: 'firstRunSetup' } as const]),
    ...(isSlow ? [{ kind: 'largeModel', modelName, modelSizeGb } as const] : []),
    ...(driverIssue ? [{ kind: 'driverIssue' } as const] : []),
  ]
}
