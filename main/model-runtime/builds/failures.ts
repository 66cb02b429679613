import { join } from 'node:path'
import { createLogger, JsonFile, writeFileAtomic } from '#main/node'
import type { LlamaFlavorId } from '#shared/models'
import { type GpuReader, readGpus } from '../device/index.ts'

const logger = createLogger('[llamaFlavorFailures]')

/** A build that crashed so often while it loaded a model isn't tried again with this driver. */
const FLAVOR_BLOCK_THRESHOLD = 2

/** Names the graphics cards with their drivers; empty when the system doesn't tell. */
export const getGpuDriverKey = async (app: GpuReader): Promise<string> => {
  try {
    const gpus = await readGpus(app)
    return gpus
      .map(({ vendorId, deviceId, driverVersion = '' }) => `${vendorId}:${deviceId}:${driverVersion}`)
      .sort()
      .join('|')
  } catch {
    return ''
  }
}

/** Remembers which builds crash with which drivers. Whoever deletes the file gives them all another chance. */
export class FlavorFailures {
  readonly #path: string

  constructor(downloadedLlamaRoot: string) {
    this.#path = join(downloadedLlamaRoot, 'flavor-failures.json')
  }

  async isFlavorBlocked(flavorId: LlamaFlavorId, driverKey: string): Promise<boolean> {
    const count = (await this.#read())[`${flavorId}@${driverKey}`] ?? 0
    return count >= FLAVOR_BLOCK_THRESHOLD
  }

  async recordFlavorLoadCrash(flavorId: LlamaFlavorId, driverKey: string): Promise<void> {
    const counts = await this.#read()
    const key = `${flavorId}@${driverKey}`
    try {
      await writeFileAtomic(this.#path, JSON.stringify({ ...counts, [key]: (counts[key] ?? 0) + 1 }, null, 2))
    } catch (error) {
      logger.warn('could not persist flavor failure', error)
    }
  }

  async #read(): Promise<Partial<Record<string, number>>> {
    const content = await new JsonFile(this.#path).read().catch(() => null)
    if (typeof content !== 'object' || content === null) return {}
    return Object.fromEntries(Object.entries(content).filter(([, count]) => typeof count === 'number'))
  }
}

/** Error statuses of Windows begin here: a missing library, a forbidden access or instruction. */
const FIRST_CRASH_CODE = 0xc0000000

/** Whether a server ended like that before it was ready. Time-outs and refusals don't count. */
export const isLoadCrashMessage = (message: string): boolean => {
  const [, code] = /exited before becoming ready — (\d+)/.exec(message) ?? []
  return Number(code) >= FIRST_CRASH_CODE
}

export const isGpuDriverCrash = (log: string): boolean =>
  /DXGI_ERROR_DEVICE_(?:HUNG|REMOVED|RESET)|VK_ERROR_DEVICE_LOST|device.?lost/i.test(log)

/** The version of macOS that a build needs, where the log says that this one is too old. */
export const getRequiredMacOSVersion = (log: string): string | null =>
  /built for macOS ([\d.]+) which is newer than running OS/i.exec(log)?.[1] ?? null
