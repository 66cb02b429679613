import { freemem, totalmem } from 'node:os'
import { dirname } from 'node:path'
import { createLogger, runTool, type ToolRunner } from '#main/node'
import type { LlamaAccelerator } from '#shared/models'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import { StartupDiagnostics } from '../diagnostics/index.ts'
import {
  isSharedMemoryDevice,
  type LlamaDevice,
  parseLlamaDevices,
  selectBackendDevice,
  selectSharedMemoryDevice,
} from './llama-devices.ts'
import { toMib } from './read-memory.ts'

const logger = createLogger('[InferenceMemory]')

const LIST_TIMEOUT_MS = 10_000

/** The memory that a build of the server works in. */
export interface InferenceMemoryPool {
  readonly kind: 'gpu' | 'system'
  readonly totalMb: number
  readonly freeMb: number | null
  /** It is the computer's own memory, also when a graphics card works in it. */
  readonly unified: boolean
  readonly label: string
  readonly source: 'llama-devices' | 'system-ram'
}

type PoolKind = Pick<InferenceMemoryPool, 'kind' | 'unified'>

export const isDiscreteGpu = ({ kind, unified }: PoolKind): boolean => kind === 'gpu' && !unified

/** Whether the server can leave the largest tables in the model's file. */
export const leavesTablesMapped = ({ kind, unified }: PoolKind): boolean => kind === 'gpu' && unified

const systemPool = (): InferenceMemoryPool => ({
  kind: 'system',
  totalMb: toMib(totalmem()),
  freeMb: toMib(freemem()),
  unified: true,
  label: 'system RAM',
  source: 'system-ram',
})

const knownRam = (ramMb: number): number => (Number.isFinite(ramMb) && ramMb > 0 ? ramMb : toMib(totalmem()))

export interface MemoryPoolsOptions {
  readonly platform: NodeJS.Platform
  readonly arch: string
  readonly run?: ToolRunner
}

/** Finds out which memory a build of the server works in. Each build is asked once for its devices. */
export class MemoryPools {
  readonly #options: MemoryPoolsOptions
  readonly #devices = new Map<string, Promise<readonly LlamaDevice[]>>()

  constructor(options: MemoryPoolsOptions) {
    this.#options = options
  }

  async detectInferenceMemoryPool(
    { accelerator, serverBinaryPath, deviceId }: LlamaLaunchCandidate,
    ramMb: number,
  ): Promise<InferenceMemoryPool> {
    if (accelerator === 'cpu') return systemPool()
    const ram = knownRam(ramMb)
    const devices = await this.#listDevices(serverBinaryPath)
    const device =
      deviceId === undefined
        ? selectBackendDevice(devices, accelerator, ram)
        : devices.find(({ id }) => id === deviceId)
    if (!device) return systemPool()
    const { platform, arch } = this.#options
    return {
      kind: 'gpu',
      totalMb: device.totalMb,
      freeMb: device.freeMb,
      unified: (platform === 'darwin' && arch === 'arm64') || isSharedMemoryDevice(device, ram),
      label: `${device.id} ${device.description}`,
      source: 'llama-devices',
    }
  }

  /** The graphics card without memory of its own, where there is one with some beside it. */
  async findSharedMemoryDevice(
    serverBinaryPath: string,
    accelerator: LlamaAccelerator,
    ramMb: number,
  ): Promise<LlamaDevice | null> {
    return selectSharedMemoryDevice(await this.#listDevices(serverBinaryPath), accelerator, knownRam(ramMb))
  }

  /** Has every build asked anew. */
  resetInferenceMemoryCache(): void {
    this.#devices.clear()
  }

  #listDevices(program: string): Promise<readonly LlamaDevice[]> {
    const devices = this.#devices.get(program) ?? this.#askForDevices(program)
    this.#devices.set(program, devices)
    return devices
  }

  async #askForDevices(program: string): Promise<readonly LlamaDevice[]> {
    const { run = runTool } = this.#options
    const diagnostics = new StartupDiagnostics('list-devices')
    try {
      diagnostics.mark('device-probe')
      const text = await run(program, ['--list-devices'], LIST_TIMEOUT_MS, {}, dirname(program))
      diagnostics.mark('parse-devices')
      const devices = parseLlamaDevices(text)
      diagnostics.finish('ready')
      return devices
    } catch (error) {
      diagnostics.finish('failed')
      logger.warn(`--list-devices failed for ${program}; falling back to system RAM`, error)
      return []
    }
  }
}
