import type { ChildProcess } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { FlavorFailures, type LlamaLaunchCandidate, LoadHistory } from '../builds/index.ts'
import { GpuEnvironmentReader } from '../diagnostics/index.ts'
import { answersToKey, LeftoverServer } from '../process/index.ts'
import { FakeServer, passTime, type ServerBehaviour } from '../testing/index.ts'
import { type LlamaLaunchConfig, LlamaServerManager, UnsupportedOSVersionError } from './index.ts'

interface Behaviour extends ServerBehaviour {
  readonly isMute?: boolean
  readonly context?: number
}

const rungOf = (flavorId: 'win-cuda-x64' | 'win-vulkan-x64' | 'win-cpu-x64'): LlamaLaunchCandidate => {
  const accelerator = { 'win-cuda-x64': 'cuda', 'win-vulkan-x64': 'vulkan', 'win-cpu-x64': 'cpu' } as const
  return {
    flavorId,
    serverBinaryPath: flavorId,
    accelerator: accelerator[flavorId],
    gpuLayers: flavorId === 'win-cpu-x64' ? 0 : 'auto',
  }
}
const [cuda, vulkan, cpu] = [rungOf('win-cuda-x64'), rungOf('win-vulkan-x64'), rungOf('win-cpu-x64')]

let folder: string
let clock: FakeClock
let servers: FakeServer[]
let manager: LlamaServerManager | undefined
let behaviours: Partial<Record<string, Behaviour>>
/** They run, but are of no use any more. */
let hung: Set<FakeServer>

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-llama-'))
  clock = new FakeClock()
  servers = []
  behaviours = {}
  hung = new Set()
  for (const level of ['log', 'info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
})
afterEach(async () => {
  await settled(manager?.quit() ?? Promise.resolve())
  // A server that was killed may have been writing into it.
  removeFolder(folder)
  vi.restoreAllMocks()
})

const createManager = (platform: NodeJS.Platform = 'win32', env = {}) => {
  const app = { getGPUInfo: async () => ({ gpuDevice: [] }) }
  const screen = { getAllDisplays: () => [] }
  manager = new LlamaServerManager({
    leftover: new LeftoverServer(join(folder, 'running.json'), answersToKey),
    failures: new FlavorFailures(folder),
    history: new LoadHistory(folder),
    environment: new GpuEnvironmentReader({ app, screen, platform: 'darwin', env: {}, llamaTag: 'b1' }),
    driverKey: async () => 'driver',
    platform,
    env,
    clock,
    spawn: (program, args, childEnv) => {
      const behaviour = behaviours[program] ?? {}
      const server = new FakeServer(args, childEnv, behaviour, (server) => ({
        '/completion': behaviour.isMute ? { error: 'Compute error.' } : { content: '.' },
        '/props': {
          default_generation_settings: { n_ctx: behaviour.context ?? Number(server.valueOf('-c')) },
          modalities: { vision: false, audio: false },
        },
        ...(hung.has(server) && { '/health': {} }),
      }))
      servers.push(server)
      return server as unknown as ChildProcess
    },
  })
  return manager
}

const config = (more: Partial<LlamaLaunchConfig> = {}): LlamaLaunchConfig => ({
  candidates: [vulkan, cpu],
  modelPath: 'm.gguf',
  contextSize: 8192,
  ...more,
})

const settled = <Result>(work: Promise<Result>) => passTime(clock, work)

const latest = (): FakeServer => {
  const server = servers.at(-1)
  if (!server) throw new Error('No server was started')
  return server
}
const programs = () => servers.length

test('a running server is used again while it is good enough', async () => {
  const manager = createManager()
  const starts = [manager.ensureStarted(config()), manager.ensureStarted(config())]
  const [endpoint, same] = await settled(Promise.all(starts))
  expect(same).toEqual(endpoint)
  expect(endpoint).toEqual({
    host: '127.0.0.1',
    port: Number(latest().valueOf('--port')),
    apiKey: expect.any(String),
  })
  expect(latest().env.LLAMA_API_KEY).toBe(endpoint?.apiKey)
  expect(latest().args.join(' ')).not.toContain(endpoint?.apiKey)
  await settled(manager.ensureStarted(config({ minContextSize: 4096 })))
  expect(programs()).toBe(1)

  await settled(manager.ensureStarted(config({ contextSize: 16384, minContextSize: 16384 })))
  expect(programs()).toBe(2)
  expect(manager.getActiveContextSize()).toBe(16384)
  await settled(manager.ensureStarted(config({ projectorPath: 'mmproj.gguf' })))
  expect(programs()).toBe(3)
  expect(servers.slice(0, 2).every(({ signals }) => signals.length === 1)).toBe(true)
})

test('a server that holds less than it was asked to isn’t started again for it', async () => {
  behaviours[cpu.serverBinaryPath] = { context: 4096 }
  const manager = createManager()
  await settled(manager.ensureStarted(config({ candidates: [cpu] })))
  expect(manager.getActiveContextSize()).toBe(4096)
  await settled(manager.ensureStarted(config({ candidates: [cpu], minContextSize: 8192 })))
  expect(programs()).toBe(1)
})

test('a server that hangs is not used again', async () => {
  const manager = createManager()
  await settled(manager.ensureStarted(config()))
  await settled(manager.stopForModel(config().modelPath))
  expect(manager.isReady).toBe(true)
  hung.add(latest())
  await settled(manager.stopForModel(config().modelPath))
  await settled(manager.ensureStarted(config()))
  expect([programs(), await manager.isAnswering()]).toEqual([2, true])
})

test('a server whose answer wasn’t read in time goes on', async () => {
  const manager = createManager()
  await settled(manager.ensureStarted(config()))
  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new DOMException('', 'TimeoutError'))
  await settled(manager.stopForModel(config().modelPath))
  expect([manager.isReady, latest().signals]).toEqual([true, []])
})

test('whoever asks for another model meanwhile gets that one', async () => {
  const manager = createManager()
  const first = manager.ensureStarted(config())
  const second = manager.ensureStarted(config({ modelPath: 'other.gguf' }))
  await settled(Promise.all([first, second]))
  expect(manager.getActiveModelPath()).toBe('other.gguf')
  expect(programs()).toBe(2)
})

test('a larger window that doesn’t fit leaves the former one', async () => {
  const manager = createManager()
  await settled(manager.ensureStarted(config({ candidates: [cpu] })))
  let isFirst = true
  Object.defineProperty(behaviours, cpu.serverBinaryPath, {
    get: () => {
      const behaviour = isFirst ? { exits: 1 } : {}
      isFirst = false
      return behaviour
    },
  })
  const larger = config({ candidates: [cpu], contextSize: 32768, minContextSize: 32768 })
  await settled(manager.ensureStarted(larger))
  expect(manager.getActiveContextSize()).toBe(8192)
})

test('builds are tried from the best to the last, and that once more without the graphics card', async () => {
  behaviours[cuda.serverBinaryPath] = { exits: 3221225781 }
  behaviours[vulkan.serverBinaryPath] = { isMute: true }
  const manager = createManager()
  const ladder = config({ candidates: [cuda, vulkan, cpu] })
  await settled(manager.ensureStarted(ladder))
  expect(manager.getActiveBackendInfo()).toEqual({
    flavorId: 'win-cpu-x64',
    accelerator: 'cpu',
    cpuFallback: true,
  })
  await manager.stop()
  await settled(manager.ensureStarted(ladder))
  await manager.stop()
  // Twice a library was missing: with this driver the build isn't tried any more.
  const before = programs()
  await settled(manager.ensureStarted(ladder))
  expect(programs() - before).toBe(2)

  behaviours[vulkan.serverBinaryPath] = { exits: 1, says: 'no memory' }
  await expect(
    settled(manager.ensureStarted(config({ modelPath: 'b', candidates: [vulkan] }))),
  ).rejects.toThrow(
    /^llama-server exited before becoming ready — 1, last stage: starting process\.\n\nLast log lines:\nno memory$/,
  )
  expect(latest().args.join(' ')).toContain('--device none')
  expect(manager.getEndpoint()).toBeNull()
})

test('a model that refuses a smaller cache gets the plain one', async () => {
  const manager = createManager()
  let count = 0
  Object.defineProperty(behaviours, cpu.serverBinaryPath, { get: () => (count++ === 0 ? { exits: 1 } : {}) })
  const memoryTiering = {
    totalMb: 16384,
    modelSizeMb: 3000,
    visionReserveMb: 0,
    kvMibPerToken: 0.125,
    maxTokens: 8192,
    minTokens: 8192,
  }
  const small = { cacheTypeK: 'q8_0', cacheTypeV: 'q8_0', memoryTiering } as const
  expect(manager.getEstimatedFootprintMb()).toBe(0)
  await settled(manager.ensureStarted(config({ candidates: [cpu], ...small })))
  expect(servers.map(({ args }) => args.includes('-ctk'))).toEqual([true, false])
  expect(manager.getActiveKvCacheTypes()).toEqual({ cacheTypeK: 'f16', cacheTypeV: 'f16' })
  // The model, what it computes with, and twice a plain cache: for now, and for earlier conversations.
  expect(manager.getEstimatedFootprintMb()).toBe(3000 + 512 + 1024 + 1024 + 256)
})

test('a server that never gets ready is given up, by force if need be', async () => {
  behaviours[cpu.serverBinaryPath] = {
    isUnhealthy: true,
    ignoresTermination: true,
    says: 'llama_context: constructing llama_context',
  }
  const manager = createManager()
  await expect(settled(manager.ensureStarted(config({ candidates: [cpu] })))).rejects.toThrow(
    'Timed out after 120s waiting for llama-server /health (last stage: creating context)',
  )
  expect(latest().signals).toEqual(['SIGTERM', 'SIGKILL'])
})

test('after a crash on the graphics card it starts more carefully, and after two without that build', async () => {
  const manager = createManager('win32', { GGML_VK_DISABLE_COOPMAT: '0' })
  await settled(manager.ensureStarted(config()))
  const crash = async () => {
    latest().stderr.write('vk::DeviceLostError: VK_ERROR_DEVICE_LOST\n')
    await new Promise(setImmediate)
    latest().end(null, 'SIGKILL')
    await vi.waitFor(() => expect(manager.isReady).toBe(false))
  }
  await crash()
  await vi.waitFor(() =>
    expect(manager.takeLastCrashInfo()).toMatchObject({
      exitSignal: 'SIGKILL',
      backend: 'gpu',
      likelyOOM: true,
      likelyDriverCrash: true,
    }),
  )
  expect(manager.takeLastCrashInfo()).toBeNull()

  const crashedAt = clock.now()
  await settled(manager.ensureStarted(config()))
  expect(clock.now() - crashedAt).toBeGreaterThanOrEqual(10_000)
  expect(latest().env).toMatchObject({ GGML_VK_MAX_NODES_PER_SUBMIT: '32', GGML_VK_DISABLE_COOPMAT: '0' })
  expect(manager.hasDegradedAfterGpuCrash).toBe(false)
  await crash()
  await settled(manager.ensureStarted(config()))
  expect(manager.hasDegradedAfterGpuCrash).toBe(true)
  expect(manager.getActiveBackendInfo().flavorId).toBe('win-cpu-x64')
})

test('a macOS that is too old for the server is told, and nothing else is tried', async () => {
  behaviours[vulkan.serverBinaryPath] = {
    exits: 1,
    says: 'dyld: built for macOS 14.0 which is newer than running OS (13.6)',
  }
  const manager = createManager('darwin')
  const start = settled(manager.ensureStarted(config({ candidates: [vulkan], cacheTypeK: 'q8_0' })))
  await expect(start).rejects.toThrow(UnsupportedOSVersionError)
  expect(programs()).toBe(1)
})

test('a server that still loads ends with the application, and no other follows', async () => {
  behaviours[vulkan.serverBinaryPath] = { isUnhealthy: true }
  const manager = createManager()
  const start = manager.ensureStarted(config())
  const failed = expect(start).rejects.toThrow()
  await expect.poll(() => manager.isProcessAlive).toBe(true)
  await manager.quit()
  await settled(failed)
  expect(programs()).toBe(1)
})
