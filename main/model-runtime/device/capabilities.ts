import { arch, cpus, totalmem } from 'node:os'
import { runTool, type ToolRunner } from '#main/node'
import type { DeviceCapabilities } from '#shared/models'
import { detectNpu } from './npu.ts'

/** Facts that the system tells of the computer. */
export interface ComputerFacts {
  readonly platform: string
  readonly arch: string
  /** The processor's name. */
  readonly cpuName: string
  readonly cpuCores: number
  readonly memoryBytes: number
  readonly env: Partial<Record<string, string>>
  readonly run: ToolRunner
}

const METAL_TIMEOUT_MS = 5000

const thisComputer = (): ComputerFacts => {
  const processors = cpus()
  return {
    platform: process.platform,
    arch: arch(),
    cpuName: processors[0]?.model.trim() ?? '',
    cpuCores: processors.length,
    memoryBytes: totalmem(),
    env: process.env,
    run: runTool,
  }
}

const platforms: Readonly<Record<string, DeviceCapabilities['platform']>> = {
  win32: 'windows',
  darwin: 'mac',
  linux: 'linux',
}

const architectures: Readonly<Record<string, DeviceCapabilities['architecture']>> = {
  x64: 'x64',
  arm64: 'arm64',
  ia32: 'x32',
  arm: 'arm32',
}

/** The first that fits; "core" alone is Intel's. */
const vendors: readonly [DeviceCapabilities['cpuVendor'], RegExp][] = [
  ['amd', /amd|ryzen|epyc|athlon/i],
  ['intel', /intel|core|xeon|pentium|celeron/i],
  ['apple', /apple|m[1-4]/i],
  ['qualcomm', /qualcomm|snapdragon/i],
]

/** A Mac that doesn't answer is taken for one like all others, which have it. */
const hasMetal = async ({ run }: ComputerFacts): Promise<boolean> => {
  try {
    return /metal/i.test(await run('system_profiler', ['SPDisplaysDataType'], METAL_TIMEOUT_MS))
  } catch {
    return true
  }
}

const NPU_PREFERRED_FROM_TOPS = 40

export const describeComputer = async (computer: ComputerFacts): Promise<DeviceCapabilities> => {
  const { cpuName } = computer
  const platform = platforms[computer.platform] ?? 'unknown'
  const architecture = architectures[computer.arch] ?? 'unknown'
  const providers: DeviceCapabilities['availableProviders'][number][] = ['CPUExecutionProvider']
  if (platform === 'windows') providers.push('DirectMLExecutionProvider')
  if (platform === 'windows' && architecture === 'arm64') providers.push('QNNExecutionProvider')
  if (platform === 'mac' && (await hasMetal(computer))) providers.push('CoreMLExecutionProvider')

  const gpu = providers.includes('DirectMLExecutionProvider')
    ? ({ type: 'DirectML', provider: 'DirectMLExecutionProvider' } as const)
    : providers.includes('CoreMLExecutionProvider')
      ? ({ type: 'Metal', provider: 'CoreMLExecutionProvider' } as const)
      : null
  const npu = detectNpu(
    { platform, cpuName, hasQnn: providers.includes('QNNExecutionProvider') },
    computer.env,
  )
  const isNpuFirst = npu !== null && (gpu === null || npu.tops >= NPU_PREFERRED_FROM_TOPS)
  return {
    platform,
    architecture,
    cpuVendor: vendors.find(([, names]) => names.test(cpuName))?.[0] ?? 'unknown',
    cpuName,
    cpuCores: computer.cpuCores,
    ramMb: Math.round(computer.memoryBytes / 1024 ** 2),
    gpuAvailable: gpu !== null,
    gpuType: gpu?.type ?? '',
    npuAvailable: npu !== null,
    npuType: npu?.type ?? '',
    npuName: npu?.name ?? '',
    npuTops: npu?.tops ?? 0,
    availableProviders: providers,
    primaryProvider: (isNpuFirst ? npu?.provider : gpu?.provider) ?? 'CPUExecutionProvider',
  }
}

let known: Promise<DeviceCapabilities> | null = null

/** What this computer has for models to run on: found out once, unless `force` has it found out anew. */
export const detectDeviceCapabilities = (force = false): Promise<DeviceCapabilities> => {
  if (force || !known) known = describeComputer(thisComputer())
  return known
}
