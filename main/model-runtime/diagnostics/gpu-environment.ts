import { existsSync } from 'node:fs'
import { freemem, release, totalmem, type } from 'node:os'
import { win32 } from 'node:path'
import type { Screen } from 'electron'
import { runTool, type ToolRunner } from '#main/node'
import { type Gpu, type GpuReader, readGpus } from '../device/index.ts'

/** What a driver's fault may depend on. */
export interface GpuEnvironment {
  readonly gpus: readonly {
    readonly vendor: string
    readonly deviceId: string
    readonly driverVersion: string
    readonly active: boolean
  }[]
  readonly vulkanLoader: string
  readonly displays: { readonly count: number; readonly external: number; readonly layout: readonly string[] }
  readonly inheritedEnv: Readonly<Record<string, string>>
  readonly llamaTag: string
  readonly os: string
  readonly totalRamMb: number
  readonly freeRamMb: number
}

export interface EnvironmentSources {
  readonly app: GpuReader
  readonly screen: Pick<Screen, 'getAllDisplays'>
  readonly platform: NodeJS.Platform
  readonly env: Partial<Record<string, string>>
  readonly llamaTag: string
  readonly run?: ToolRunner
}

const vendorNames: Readonly<Record<number, string>> = {
  32902: 'Intel',
  4318: 'NVIDIA',
  4098: 'AMD',
  5140: 'Microsoft',
  20803: 'Qualcomm',
}

const hex = (id: number, digits = 0) => `0x${id.toString(16).padStart(digits, '0')}`

const describeGpu = ({ vendorId, deviceId, driverVersion = 'unknown', active = false }: Gpu) => ({
  vendor: vendorNames[vendorId] ?? hex(vendorId),
  deviceId: hex(deviceId, 4),
  driverVersion,
  active,
})

const toMb = (bytes: number) => Math.round(bytes / 1024 ** 2)

/** Windows' own library for Vulkan, which is older than the driver now and then. */
const vulkanLoaderVersion = async ({ platform, env, run = runTool }: EnvironmentSources): Promise<string> => {
  if (platform !== 'win32') return 'n/a'
  const library = win32.join(env.SystemRoot ?? 'C:\\Windows', 'System32', 'vulkan-1.dll')
  if (!existsSync(library)) return 'missing'
  const script = `(Get-Item -LiteralPath '${library}').VersionInfo.FileVersion`
  const version = await run('powershell.exe', ['-NoProfile', '-NonInteractive', '-Command', script]).catch(
    () => '',
  )
  return version.trim() || 'unknown'
}

/** Finds out about graphics cards, screens and memory. What can't change while Norvanta runs is asked once. */
export class GpuEnvironmentReader {
  readonly #sources: EnvironmentSources
  #fixed: Promise<readonly [readonly Gpu[], string]> | null = null

  constructor(sources: EnvironmentSources) {
    this.#sources = sources
  }

  async collectGpuEnvironment(): Promise<GpuEnvironment> {
    const { app, screen, env, llamaTag } = this.#sources
    this.#fixed ??= Promise.all([readGpus(app).catch(() => []), vulkanLoaderVersion(this.#sources)])
    const [gpus, vulkanLoader] = await this.#fixed
    const displays = screen.getAllDisplays()
    const inherited = Object.entries(env).flatMap(([name, value = '']) =>
      /^(?:GGML|VK)_/i.test(name) ? [[name, value] as const] : [],
    )
    return {
      gpus: gpus.map(describeGpu),
      vulkanLoader,
      displays: {
        count: displays.length,
        external: displays.filter(({ internal }) => !internal).length,
        layout: displays.map(
          ({ size, displayFrequency, scaleFactor, internal }) =>
            `${size.width}x${size.height}@${Math.round(displayFrequency)}Hz x${scaleFactor}${internal ? ' internal' : ''}`,
        ),
      },
      inheritedEnv: Object.fromEntries(inherited),
      llamaTag,
      os: `${type()} ${release()}`,
      totalRamMb: toMb(totalmem()),
      freeRamMb: toMb(freemem()),
    }
  }
}

/** The same in one line. */
export const summarizeGpuEnvironment = (environment: GpuEnvironment): string => {
  const { gpus, vulkanLoader, displays, llamaTag, inheritedEnv } = environment
  const names = Object.keys(inheritedEnv)
  const cards = gpus.map(
    ({ vendor, deviceId, driverVersion, active }) =>
      `${vendor} GPU ${deviceId} driver ${driverVersion}${active ? ' (active)' : ''}`,
  )
  return [
    cards.join(' + ') || 'no GPU reported',
    `Vulkan loader ${vulkanLoader}`,
    `${displays.count} display(s) (${displays.external} external)`,
    `llama.cpp ${llamaTag}`,
    ...(names.length > 0 ? [`inherited env: ${names.join(', ')}`] : []),
  ].join(', ')
}
