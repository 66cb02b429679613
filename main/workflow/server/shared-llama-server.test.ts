import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, type Mock, test, vi } from 'vitest'
import type { LlamaLaunchCandidate } from '#main/model-runtime/builds'
import type { LlamaLaunchConfig } from '#main/model-runtime/server'
import { removeFolder } from '#shared/lib/testing'
import type { ModelDescriptor } from '#shared/models'
import { SharedLlamaServer } from './index.ts'
import { LlamaServerStartCancelledError } from './shared-llama-server.ts'

const model = { id: 'owl', validationFile: 'owl.gguf' } as ModelDescriptor
const cuda = { flavorId: 'win-cuda-x64', accelerator: 'cuda' } as LlamaLaunchCandidate
const vulkan = { flavorId: 'win-vulkan-x64', accelerator: 'vulkan' } as LlamaLaunchCandidate

let folder: string
let launched: LlamaLaunchConfig[]
let decision: { policy: string; tokens: number; fitMinTokens?: number }
/** How much the server holds by what it was started with; it doesn't start where that is 0. */
let windowOf: (config: LlamaLaunchConfig) => number
let shared: SharedLlamaServer
let findSharedMemoryDevice: Mock

beforeEach(() => {
  for (const level of ['log', 'info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  folder = mkdtempSync(join(tmpdir(), 'norvanta-shared-'))
  writeFileSync(join(folder, 'owl.gguf'), '')
  launched = []
  findSharedMemoryDevice = vi.fn().mockResolvedValue({ id: 'Vulkan1', description: 'Radeon' })
  decision = { policy: 'workflow-device-fit', tokens: 16_384, fitMinTokens: 16_384 }
  windowOf = () => 20_000
  const running = () => launched.at(-1) as LlamaLaunchConfig
  const server = {
    stopForModel: async () => undefined,
    getActiveModelPath: () => launched.at(-1)?.modelPath ?? null,
    getEstimatedFootprintMb: () => 0,
    measureHostMemoryMb: async () => 0,
    ensureStarted: async (config: LlamaLaunchConfig) => {
      if (windowOf(config) === 0) throw new Error('Out of memory')
      launched.push(config)
      return server.getEndpoint()
    },
    getEndpoint: () => ({ host: '127.0.0.1', port: launched.length, apiKey: '' }),
    getActiveBackendInfo: () => ({ flavorId: running().candidates[0]?.flavorId, cpuFallback: false }),
    getActiveContextSize: () => windowOf(running()),
    getActiveModalities: () => null,
    getMemoryMode: () => launched.at(-1)?.memoryMode ?? 'standard',
    getLaunchConfig: () => launched.at(-1) ?? null,
  }
  shared = new SharedLlamaServer({
    server,
    builds: {
      slotFolder: '/llama/slots',
      detectGpuVendors: async () => new Set(),
      resolveLaunchCandidates: () => [cuda, vulkan],
    },
    pools: { findSharedMemoryDevice },
    slotContexts: {
      lastWindows: { get: async () => null },
      recordLaunchedWindow: async () => undefined,
      resolveSlotContextDecision: async ({ candidate }: { candidate: LlamaLaunchCandidate }) => ({
        pool: {},
        ...(candidate.deviceId ? { policy: 'workflow-memory-pool', tokens: 60_000 } : decision),
      }),
    },
    loadHistory: { getLoadRecord: async () => null },
    aiWorkflowsSignal: { reportAiWorkflowsEnabled: () => undefined },
    noteMemory: () => undefined,
    bringModel: async () => folder,
    modelName: () => 'Owl',
  } as unknown as ConstructorParameters<typeof SharedLlamaServer>[0])
})
afterEach(() => {
  removeFolder(folder)
  vi.restoreAllMocks()
})

const ensure = (more: { memoryMode?: 'long'; signal?: AbortSignal } = {}) =>
  shared.ensureSharedLlamaServer({
    model,
    memoryMode: 'standard',
    verbose: false,
    signal: new AbortController().signal,
    onNotices: () => undefined,
    ...more,
  })

test('only a graphics card of its own leaves the choice between many conversations and a long one', async () => {
  expect(await ensure({ memoryMode: 'long' })).toMatchObject({ longModeAvailable: true, memoryMode: 'long' })
  expect(launched[0]).toMatchObject({ minContextSize: 16_384, parallel: 1 })
  expect(launched[0]?.slotSavePath).toBeUndefined()
  expect(await shared.switchSharedLlamaMemoryMode('standard')).toMatchObject({ slotContextSize: 20_000 })
  expect(launched[1]).toMatchObject({ memoryMode: 'standard', slotSavePath: '/llama/slots' })

  decision = { policy: 'workflow-memory-pool', tokens: 32_768 }
  expect(await ensure({ memoryMode: 'long' })).toMatchObject({
    longModeAvailable: false,
    memoryMode: 'standard',
  })
  expect(shared.canGrowSharedLlamaWindow()).toBe(false)
})

test('a start that nobody wants any more touches no server', async () => {
  await expect(ensure({ signal: AbortSignal.abort() })).rejects.toThrow(LlamaServerStartCancelledError)
  expect(launched).toEqual([])
})

test.each<[string, Partial<Record<'standard' | 'long' | 'shared', number>>, object, boolean]>([
  [
    'holds more without conversations put aside',
    { long: 30_000 },
    { grew: true, slotContextSize: 30_000 },
    true,
  ],
  [
    'moves to the larger memory of the computer',
    { shared: 60_000 },
    { grew: true, slotContextSize: 60_000 },
    false,
  ],
  ['comes back from there when that holds no more', {}, { grew: false, slotContextSize: 20_000 }, false],
  [
    'stays as it is when nothing else starts',
    { long: 0, shared: 0 },
    { grew: false, slotContextSize: 20_000 },
    false,
  ],
])('a conversation that outgrows the window: the server %s', async (_name, sizes, outcome, canGrowAgain) => {
  windowOf = ({ trial, memoryMode = 'standard' }) => sizes[trial ? 'shared' : memoryMode] ?? 20_000
  await ensure()
  await expect.poll(() => findSharedMemoryDevice.mock.results.length).toBe(1)
  await new Promise(setImmediate)
  expect(await shared.growSharedLlamaWindow()).toMatchObject(outcome)
  expect(shared.canGrowSharedLlamaWindow()).toBe(canGrowAgain)
  // The next conversation begins on the graphics card, wherever this one ended.
  await ensure()
  expect(launched.at(-1)).toMatchObject({ memoryMode: 'standard', candidates: [cuda, vulkan] })
})
