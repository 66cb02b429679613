import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import { MemoryPools, type MemoryTiering } from '../memory/index.ts'
import {
  AiWorkflowsSignal,
  LastWindows,
  logSlotContextDecision,
  memoryTierLaunchSettings,
  type SlotContextRequest,
  SlotContexts,
} from './index.ts'
import { selectStickyMemoryTier } from './sticky-tier.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-context-'))
  vi.spyOn(console, 'info').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
})
afterEach(() => {
  removeFolder(folder)
  vi.restoreAllMocks()
})

const cpu: LlamaLaunchCandidate = {
  flavorId: 'win-cpu-x64',
  serverBinaryPath: 'llama-server',
  accelerator: 'cpu',
  gpuLayers: 0,
}
const gpu: LlamaLaunchCandidate = { ...cpu, flavorId: 'win-vulkan-x64', accelerator: 'vulkan' }

const create = (device = '', platform: NodeJS.Platform = 'win32') => {
  const signal = new AiWorkflowsSignal(new FakeClock())
  const pools = new MemoryPools({ platform, arch: 'arm64', run: async () => device })
  return {
    signal,
    contexts: new SlotContexts({ pools, signal, lastWindows: new LastWindows(folder), platform }),
  }
}

const shared = 'Vulkan0: Intel(R) Iris(R) Xe Graphics (16000 MiB, 12000 MiB free)'
const discrete = 'Vulkan0: NVIDIA GeForce RTX 4070 (12000 MiB, 11000 MiB free)'

const ample = { totalMb: 32768, availableMb: 28_000 }
const request: SlotContextRequest = {
  candidate: cpu,
  ramMb: 32768,
  modelSizeMb: 3000,
  estimatedKBContextCostPerToken: 128,
  memory: ample,
}
const scarce = { totalMb: 32768, availableMb: 6000 }

test.each([
  ['texts on a processor', '', {}, 'ram-heuristic', 8192, 'f16'],
  ['texts with little memory free', '', { memory: scarce }, 'ram-heuristic', 8192, 'q8_0'],
  ['texts on shared graphics', shared, { candidate: gpu }, 'ram-heuristic', 13_312, 'f16'],
  ['texts on a graphics card', discrete, { candidate: gpu }, 'ram-heuristic', 13_312, undefined],
  ['a small computer', '', { ramMb: 6144, workflowsEnabled: true }, 'low-ram', 5120, 'f16'],
  ['an unknown computer', '', { ramMb: 0, workflowsEnabled: true }, 'workflow-memory-pool', 32_768, 'f16'],
  [
    'workflows on shared graphics',
    shared,
    { candidate: gpu, workflowsEnabled: true },
    'workflow-memory-pool',
    // 16000 less 2048 for the screen, 3512 for the model: the faster cache holds less.
    131_072,
    'q8_0',
  ],
  [
    'workflows on a graphics card',
    discrete,
    { candidate: gpu, workflowsEnabled: true },
    'workflow-device-fit',
    16_384,
    undefined,
  ],
] as const)('%s', async (_, device, more, policy, tokens, cacheTypeK) => {
  const { contexts } = create(device)
  const decision = await contexts.resolveSlotContextDecision({ ...request, ...more })
  expect(decision).toMatchObject({ policy, tokens })
  const settings = memoryTierLaunchSettings(decision)
  expect('cacheTypeK' in settings ? settings.cacheTypeK : undefined).toBe(cacheTypeK)
  if (policy === 'workflow-device-fit') {
    expect(decision.fitMinTokens).toBe(16_384)
    expect(settings).toEqual({ promptCacheRamMiB: 1280, lazyReads: false })
  }
})

test('what the server leaves in the file isn’t counted; only Windows is told to', async () => {
  const u64 = (value: number) => Buffer.from(new BigUint64Array([BigInt(value)]).buffer)
  const u32 = (value: number) => Buffer.from(new Uint32Array([value]).buffer)
  const name = 'per_layer_token_embd.weight'
  const modelPath = join(folder, 'm.gguf')
  const tensor = [u64(name.length), Buffer.from(name), u32(1), u64(500 * 1024 ** 2), u32(24), u64(0)]
  writeFileSync(modelPath, Buffer.concat([Buffer.from('GGUF'), u32(3), u64(1), u64(0), ...tensor]))
  const mac = create(shared, 'darwin').contexts
  const windows = create(shared).contexts
  const counted = { modelSizeMb: 2500, lazyReadMb: 500 }
  const onGraphics = { ...request, candidate: gpu, modelPath }
  expect(await windows.resolveSlotContextDecision(onGraphics)).toMatchObject({ ...counted, lazyReads: true })
  expect(await mac.resolveSlotContextDecision(onGraphics)).toMatchObject({ ...counted, lazyReads: false })
  const plain = await windows.resolveSlotContextDecision({ ...request, modelPath })
  expect(plain).toMatchObject({ modelSizeMb: 3000, lazyReads: false })
  const damaged = await windows.resolveSlotContextDecision({ ...onGraphics, modelPath: folder })
  expect(damaged).toMatchObject({ modelSizeMb: 3000, lazyReadMb: 0 })
})

test('a model that sees pictures needs room for that', async () => {
  const projectorPath = join(folder, 'mmproj.gguf')
  const { contexts } = create(discrete)
  const seeing = { ...request, candidate: gpu, visionEnabled: true, projectorPath }
  expect(await contexts.resolveSlotContextDecision(seeing)).toMatchObject({ projectorReserveMiB: 1024 })
  writeFileSync(projectorPath, Buffer.alloc(1024 ** 2 + 1))
  expect(await contexts.resolveSlotContextDecision(seeing)).toMatchObject({ projectorReserveMiB: 514 })
})

const tiering: MemoryTiering = {
  totalMb: 32768,
  modelSizeMb: 3000,
  visionReserveMb: 0,
  kvMibPerToken: 0.125,
  maxTokens: 65_536,
  minTokens: 16_384,
}

// Beside the window 6840 MiB are taken with the plain cache, 6360 with the smaller one.
test.each([
  ['none', null, 8360, null, 29_696],
  ['one that fits', { tokens: 20_480, cacheType: 'q8_0' }, 8360, 'kept', 20_480],
  ['one that is too large now', { tokens: 32_768, cacheType: 'q8_0' }, 8360, 'shrank', 29_696],
  ['one of half the size', { tokens: 16_384, cacheType: 'q8_0' }, 8600, 'caught-up', 32_768],
  ['a smaller one with room to spare', { tokens: 40_960, cacheType: 'f16' }, 17_000, 'grew', 65_536],
  ['one with a smaller cache', { tokens: 65_536, cacheType: 'q8_0' }, 17_000, 'grew', 65_536],
  ['one that is too small for work', { tokens: 4096, cacheType: 'f16' }, 8360, null, 29_696],
] as const)('a model whose last window was %s', (_, last, availableMb, change, tokens) => {
  const found = selectStickyMemoryTier(tiering, { totalMb: 32768, availableMb }, 0, last)
  expect({ change: found.change, tokens: found.tier.tokens }).toEqual({ change, tokens })
})

test('the window of a workflow is remembered over starts, as the server reported it', async () => {
  const modelPath = join(folder, 'model.gguf')
  const file = join(folder, 'last-windows.json')
  const server = {
    getActiveModelPath: () => modelPath,
    getActiveContextSize: () => 20_480,
    getActiveKvCacheTypes: () => ({ cacheTypeK: 'f16', cacheTypeV: 'f16' }) as const,
  }
  const { contexts, signal } = create()
  const text = await contexts.resolveSlotContextDecision(request)
  await contexts.recordLaunchedWindow(text, modelPath, server)
  expect(await contexts.lastWindows.get(modelPath)).toBeNull()

  signal.reportAiWorkflowsEnabled(true, 'test')
  const workflow = await contexts.resolveSlotContextDecision(request)
  await contexts.recordLaunchedWindow(workflow, 'other.gguf', server)
  await contexts.recordLaunchedWindow(workflow, modelPath, server)
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual({
    'model.gguf': { tokens: 20_480, cacheType: 'f16' },
  })
  const lastWindow = await new LastWindows(folder).get('/elsewhere/model.gguf')
  const next = await contexts.resolveSlotContextDecision({ ...request, lastWindow })
  logSlotContextDecision(next, 'AI Workflows')
  expect(
    vi
      .mocked(console.info)
      .mock.calls.slice(-4)
      .map((parts) => parts.join(' ')),
  ).toEqual([
    expect.stringMatching(
      /^\[SlotContext\] AI Workflows: pool=system\/unified "system RAM" total=\d+ MiB free=\d+ MiB \(source=system-ram\) model=3000 MiB visionReserve=0 MiB KV estimate=128\.00 KiB\/token$/,
    ),
    expect.stringContaining('initial=8192 tokens (60% of system RAM) -> new=32768 tokens (+24576).'),
    expect.stringContaining('held to 32768 by the AI Workflows floor/cap (16384-32768). That is the ceiling'),
    expect.stringContaining('Grew from the last window (20480 tokens at f16), with room to spare.'),
  ])
})

test.each([
  '{',
  '[1]',
  '{"m.gguf":{"tokens":"9","cacheType":"f16"}}',
  '{"m.gguf":{"tokens":9,"cacheType":""}}',
])('what is damaged is no last window: %s', async (content) => {
  writeFileSync(join(folder, 'last-windows.json'), content)
  const windows = new LastWindows(folder)
  expect(await windows.get('m.gguf')).toBeNull()
  await windows.set('m.gguf', { tokens: 9, cacheType: 'f16' })
  expect(await new LastWindows(folder).get('m.gguf')).toEqual({ tokens: 9, cacheType: 'f16' })
})

test('whoever waits to hear of workflows waits three seconds at most', async () => {
  const clock = new FakeClock()
  const signal = new AiWorkflowsSignal(clock)
  const first = signal.awaitAiWorkflowsSignal()
  await clock.pass(3000)
  expect(await first).toBeNull()
  const others = Promise.all([signal.awaitAiWorkflowsSignal(), signal.awaitAiWorkflowsSignal()])
  signal.reportAiWorkflowsEnabled(true, 'user-load')
  expect(await others).toEqual([true, true])
  expect(await signal.awaitAiWorkflowsSignal()).toBe(true)
  signal.resetAiWorkflowsEnabled()
  expect(signal.areAiWorkflowsEnabled()).toBe(false)
})
