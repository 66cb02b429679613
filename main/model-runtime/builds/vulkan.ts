import type { Gpu } from '../device/index.ts'

/** For a build that has crashed: plain operations, and less of them at a time. */
export const LLAMA_VULKAN_SAFE_ENV = {
  GGML_VK_DISABLE_COOPMAT: '1',
  GGML_VK_MAX_NODES_PER_SUBMIT: '32',
} as const

/** Intel's graphics also draw the screen, which stands still during long runs: these make them short. */
export const LLAMA_VULKAN_INTEL_ENV = { GGML_VK_MAX_NODES_PER_SUBMIT: '32' } as const
export const LLAMA_VULKAN_INTEL_ARGS: readonly string[] = ['-ub', '256']

const INTEL = 0x8086
/** Parts of Intel's processors that call themselves graphics and are of no use to a model. */
const ignoredIntelDevices = new Set([0x7d1d, 0xad1d, 0x643e, 0xb03e, 0xfd3e])

const vendors = new Map([
  [0x1002, 'amd'],
  [0x10de, 'nvidia'],
  [INTEL, 'intel'],
] as const)

export const vendorsOf = (gpus: readonly Gpu[]): ReadonlySet<'amd' | 'nvidia' | 'intel'> =>
  new Set(
    gpus
      .filter(({ vendorId, deviceId }) => vendorId !== INTEL || !ignoredIntelDevices.has(deviceId))
      .flatMap(({ vendorId }) => vendors.get(vendorId as typeof INTEL) ?? []),
  )
