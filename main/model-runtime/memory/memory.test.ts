import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import {
  compareMemoryTiers,
  describeMemoryTier,
  discreteGpuPromptCacheMib,
  logMemoryReport,
  MemoryPools,
  selectMemoryTier,
} from './index.ts'
import { parseLlamaDevices } from './llama-devices.ts'
import { macReclaimableMb } from './read-memory.ts'

beforeEach(() => {
  vi.spyOn(console, 'info').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
})
afterEach(() => vi.restoreAllMocks())

test('devices are read from the server’s list, and nothing else', () => {
  const list = [
    'Available devices:',
    '  Vulkan0:  AMD Radeon(TM) 780M (RADV) (16384 MiB, 15000 MiB free)\r',
    'CUDA0: NVIDIA (8192 MiB)',
    'Vulkan1: Empty (0 MiB, 0 MiB free)',
    'Vulkan2: Odd (8192 MiB, 1 MiB free) and more',
    '  (none)',
  ]
  expect(parseLlamaDevices(list.join('\n'))).toEqual([
    { id: 'Vulkan0', description: 'AMD Radeon(TM) 780M (RADV)', totalMb: 16384, freeMb: 15000 },
    { id: 'CUDA0', description: 'NVIDIA', totalMb: 8192, freeMb: null },
  ])
})

const vulkan: LlamaLaunchCandidate = {
  flavorId: 'win-vulkan-x64',
  serverBinaryPath: '/builds/llama-server',
  accelerator: 'vulkan',
  gpuLayers: 'auto',
}

const poolsOf = (devices: readonly string[], platform: NodeJS.Platform = 'win32', arch = 'x64') => {
  const run = vi.fn(async () => devices.join('\n'))
  return { run, pools: new MemoryPools({ platform, arch, run }) }
}

const integrated = 'Vulkan0: AMD Radeon 780M (16000 MiB, 9000 MiB free)'
const discrete = 'Vulkan1: AMD Radeon RX 7600 (8192 MiB, 8000 MiB free)'

test.each([
  ['the card with memory of its own', [integrated, discrete], 'Vulkan1', false],
  ['the only card', [integrated], 'Vulkan0', true],
  ['its own cards', ['CUDA0: NVIDIA (9999 MiB)', discrete], 'Vulkan1', false],
  ['any card rather than none', ['CPU: Ryzen (32768 MiB)', 'CUDA0: NVIDIA (9999 MiB)'], 'CUDA0', false],
  ['an Arc card', ['Vulkan0: Intel(R) Arc(TM) A770 Graphics (16000 MiB)'], 'Vulkan0', false],
  ['Arc graphics of a processor', ['Vulkan0: Intel(R) Arc(TM) Graphics (16000 MiB)'], 'Vulkan0', true],
  ['graphics of a processor', ['Vulkan0: Intel(R) Iris(R) Xe Graphics (16000 MiB)'], 'Vulkan0', true],
  ['a Snapdragon', ['GPUOpenCL: QUALCOMM Adreno(TM) (9999 MiB)'], 'GPUOpenCL', true],
  ['a card as large as the memory', ['Vulkan0: Some GPU (27900 MiB)'], 'Vulkan0', true],
  ['no card', ['CPU: Ryzen (32768 MiB)'], 'system', true],
])('the server works with %s', async (_, devices, id, unified) => {
  const pool = await poolsOf(devices).pools.detectInferenceMemoryPool(vulkan, 32768)
  expect(pool.label.split(' ')[0]).toBe(id)
  expect(pool.unified).toBe(unified)
})

test('each build is asked once; one that fails works in the computer’s memory', async () => {
  const { run, pools } = poolsOf([integrated, discrete])
  await Promise.all([1, 2].map(() => pools.detectInferenceMemoryPool(vulkan, 32768)))
  expect(await pools.findSharedMemoryDevice('/builds/llama-server', 'vulkan', 32768)).toMatchObject({
    id: 'Vulkan0',
  })
  const named = await pools.detectInferenceMemoryPool({ ...vulkan, deviceId: 'Vulkan0' }, 32768)
  expect(named).toMatchObject({ kind: 'gpu', unified: true, freeMb: 9000 })
  expect(run).toHaveBeenCalledExactlyOnceWith(
    '/builds/llama-server',
    ['--list-devices'],
    10_000,
    {},
    '/builds',
  )

  const none = poolsOf([discrete])
  expect(await none.pools.findSharedMemoryDevice('x', 'vulkan', 32768)).toBeNull()
  none.run.mockRejectedValue(new Error('no library'))
  none.pools.resetInferenceMemoryCache()
  expect(await none.pools.detectInferenceMemoryPool(vulkan, 0)).toMatchObject({ source: 'system-ram' })
})

test('a Mac’s own graphics work in its memory', async () => {
  const { pools } = poolsOf(['MTL0: Apple M2 (10922 MiB, 10922 MiB free)'], 'darwin', 'arm64')
  const pool = await pools.detectInferenceMemoryPool({ ...vulkan, accelerator: 'metal' }, 16384)
  expect(pool).toMatchObject({ kind: 'gpu', unified: true })
})

const tiering = {
  totalMb: 16384,
  modelSizeMb: 3000,
  visionReserveMb: 0,
  kvMibPerToken: 0.125,
  maxTokens: 32768,
  minTokens: 16384,
}
const free = (availableMb: number) => ({ totalMb: 16384, availableMb })

// Everything else takes 2048 for other programs, 3512 for the model, and 1280 (q8_0: 800) for the cache.
test.each([
  ['everything', free(10936), 0, {}, 32768, 'f16', true],
  ['a little less', free(10935), 0, {}, 32768, 'q8_0', true],
  ['half of it', free(8000), 0, {}, 24576, 'q8_0', true],
  ['too little', free(7000), 0, {}, 16384, 'q8_0', false],
  ['what the running server gives back', free(7000), 3936, {}, 32768, 'f16', true],
  ['a small graphics card', free(20000), 0, { poolLimitMb: 5000 }, 21504, 'q8_0', true],
] as const)('with %s the window is as large as it can be', (_, reading, held, more, tokens, type, fits) => {
  const tier = selectMemoryTier({ ...tiering, ...more }, reading, held)
  expect(tier).toMatchObject({ tokens, cacheTypeK: type, cacheTypeV: type, fits })
  if (fits && !('poolLimitMb' in more)) expect(tier.footprintMb).toBeLessThanOrEqual(tier.budgetMb)
})

test('tiers are compared by their tokens, then by their cache', () => {
  const [large, small, plain] = [free(10935), free(8000), free(10936)].map((reading) =>
    selectMemoryTier(tiering, reading),
  )
  if (!large || !small || !plain) throw new Error('No tiers')
  expect(compareMemoryTiers(large, small)).toBeGreaterThan(0)
  expect(compareMemoryTiers(large, plain)).toBeLessThan(0)
  expect(describeMemoryTier(selectMemoryTier(tiering, free(7000), 100))).toBe(
    'KV q8_0, 16384 tokens, ~5400 MiB with the prompt cache — over budget, but it is the smallest window: 7000 MiB available + 100 MiB held by the running server - 2048 MiB buffer = 5052 MiB for the server',
  )
})

test('a computer without memory to spare remembers no conversations', () => {
  expect(discreteGpuPromptCacheMib(free(1000), 0.125)).toBe(0)
  expect(discreteGpuPromptCacheMib(free(2500), 0.125)).toBe(452)
  expect(discreteGpuPromptCacheMib(free(9000), 0.125)).toBe(1280)
})

test('macOS can take back what lies unused', () => {
  const lines = [
    'Mach Virtual Memory Statistics: (page size of 16384 bytes)',
    'Pages free:                                1000.',
    'Pages inactive:                           20000.',
    'Pages speculative:                         4000.',
    'Pages purgeable:                           3000.',
    'File-backed pages:                        60000.',
  ]
  expect(macReclaimableMb(lines.join('\n'))).toBe(1000)
  expect(macReclaimableMb(lines.slice(1).join('\n'))).toBeNull()
  expect(macReclaimableMb(lines.slice(0, 3).join('\n'))).toBeNull()
})

test('the report names the largest process first', () => {
  const metric = (type: string, pid: number, workingSetSize: number, more = {}) => ({
    type,
    pid,
    memory: { workingSetSize, peakWorkingSetSize: 0, ...more },
  })
  const metrics = [
    metric('Browser', 1, 102_400),
    { ...metric('Utility', 2, 10_240, { privateBytes: 307_200 }), serviceName: 'Norvanta Keyboard Worker' },
  ]
  const app = { getAppMetrics: () => metrics as never }
  const written = () => vi.mocked(console.info).mock.lastCall?.join(' ')
  logMemoryReport(app, 'Now', 'win32')
  expect(written()).toMatch(
    /^\[MemoryReport\] Now: Norvanta's 2 processes hold 400 MiB \(private\), with \d+ MiB available\. Norvanta Keyboard Worker \[2\] 300 MiB; Browser \[1\] 100 MiB$/,
  )
  logMemoryReport(app, 'Now', 'linux')
  expect(written()).toContain('hold 110 MiB (working set)')
})
