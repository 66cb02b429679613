import { basename, join } from 'node:path'
import { createLogger, JsonFile } from '#main/node'
import { initializeQueue, isRecord } from '#shared/lib'
import { LLAMA_KV_CACHE_BITS } from '../memory/index.ts'
import type { LastWindow } from './sticky-tier.ts'

const logger = createLogger('[LastWindows]')

const isLastWindow = (value: unknown): value is LastWindow =>
  isRecord(value) &&
  Number.isFinite(value.tokens) &&
  typeof value.cacheType === 'string' &&
  Object.hasOwn(LLAMA_KV_CACHE_BITS, value.cacheType)

/** Remembers over starts which window each model last ran with. */
export class LastWindows {
  readonly #file: JsonFile
  readonly #writes = initializeQueue()
  #windows: Promise<Map<string, unknown>> | null = null

  constructor(downloadedLlamaRoot: string) {
    this.#file = new JsonFile(join(downloadedLlamaRoot, 'last-windows.json'))
  }

  async get(modelPath: string): Promise<LastWindow | null> {
    const window = (await this.#load()).get(basename(modelPath))
    return isLastWindow(window) ? window : null
  }

  async set(modelPath: string, { tokens, cacheType }: LastWindow): Promise<void> {
    const last = await this.get(modelPath)
    if (last?.tokens === tokens && last.cacheType === cacheType) return
    const windows = await this.#load()
    windows.set(basename(modelPath), { tokens, cacheType })
    try {
      await this.#writes.run(() => this.#file.write(Object.fromEntries(windows)))
    } catch (error) {
      logger.warn('Could not save the last windows', error)
    }
  }

  #load(): Promise<Map<string, unknown>> {
    this.#windows ??= this.#file.read().then(
      (content) => new Map(isRecord(content) ? Object.entries(content) : []),
      () => new Map<string, unknown>(),
    )
    return this.#windows
  }
}
