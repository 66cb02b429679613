import type { ChildProcess } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LeftoverServer } from '#main/model-runtime/process'
import { FakeServer, passTime, type ServerBehaviour } from '#main/model-runtime/testing'
import { FakeClock } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import {
  UnsupportedWhisperOSVersionError,
  WhisperServerManager,
  WhisperServerStartCancelledError,
} from './index.ts'
import type { WhisperLaunchCandidate, WhisperServerConfig } from './records.ts'

interface Behaviour extends ServerBehaviour {
  /** It loads the model and then can't work with it. */
  readonly isDeaf?: boolean
}

const [cuda, vulkan, cpu, metal] = (
  [
    ['win-cuda-x64', 'cuda'],
    ['win-vulkan-x64', 'vulkan'],
    ['win-cpu-x64', 'cpu'],
    ['mac-metal-arm64', 'metal'],
  ] as const
).map(([flavorId, accelerator]) => ({ flavorId, accelerator, serverBinaryPath: flavorId })) as [
  WhisperLaunchCandidate,
  WhisperLaunchCandidate,
  WhisperLaunchCandidate,
  WhisperLaunchCandidate,
]

let folder: string
let clock: FakeClock
let behaviours: Partial<Record<string, Behaviour>>
let servers: (readonly [program: string, server: FakeServer])[]
let log: string[]
let manager: WhisperServerManager

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-whisper-'))
  clock = new FakeClock()
  behaviours = {}
  servers = []
  log = []
  for (const level of ['log', 'warn'] as const)
    vi.spyOn(console, level).mockImplementation((...parts) => void log.push(parts.join(' ')))
  manager = managerOn('win32')
})
afterEach(async () => {
  await passTime(clock, manager.quit())
  removeFolder(folder)
  vi.restoreAllMocks()
})

const managerOn = (platform: NodeJS.Platform) =>
  new WhisperServerManager({
    leftover: new LeftoverServer(join(folder, 'running.json'), async () => false),
    platform,
    env: {},
    clock,
    spawn: (program, args, env) => {
      const behaviour = behaviours[program] ?? {}
      const server = new FakeServer(args, env, behaviour, () => ({
        '/inference': behaviour.isDeaf ? { error: 'failed to process audio' } : { text: '' },
      }))
      servers.push([program, server])
      return server as unknown as ChildProcess
    },
  })
const start = (more: Partial<WhisperServerConfig> = {}) =>
  passTime(
    clock,
    manager.ensureStarted({
      candidates: [vulkan, cpu],
      modelPath: 'base.bin',
      threads: 4,
      language: 'en',
      vadModelPath: 'vad.bin',
      ...more,
    }),
  )
const programs = () => servers.map(([program]) => program)
const latest = (): FakeServer => {
  const server = servers.at(-1)?.[1]
  if (!server) throw new Error('No server was started')
  return server
}

test('one server runs for everybody, and another model takes its place', async () => {
  const [one, other] = await Promise.all([start(), start()])
  expect(one).toEqual({ host: '127.0.0.1', port: Number(latest().valueOf('--port')) })
  expect([other, await start(), manager.getEndpoint()]).toEqual([one, one, one])
  expect(programs()).toEqual(['win-vulkan-x64'])
  expect(latest().args.join(' ')).toBe(
    `-m base.bin --host 127.0.0.1 --port ${one.port} -t 4 -l en -bs 1 -bo 1 -nth 0.6 -sns -fa --vad -vm vad.bin -vt 0.5`,
  )
  const first = latest()
  // Two who ask in one turn share this start as well.
  await Promise.all([start({ modelPath: 'small.bin' }), start({ modelPath: 'small.bin' })])
  expect([first.signals, programs().length]).toEqual([['SIGTERM'], 2])
  expect(manager.takeLastCrashInfo()).toBeNull()
})

test('a server whose answer wasn’t read in time goes on', async () => {
  const endpoint = await start()
  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new DOMException('', 'TimeoutError'))
  expect(await start()).toEqual(endpoint)
  expect(programs()).toEqual(['win-vulkan-x64'])
})

test('builds that fail to start or to listen give way to the next', async () => {
  behaviours = { 'win-cuda-x64': { exits: 1 }, 'win-vulkan-x64': { isDeaf: true } }
  await start({ candidates: [cuda, vulkan, cpu], vadModelPath: null })
  expect(programs()).toEqual(['win-cuda-x64', 'win-vulkan-x64', 'win-cpu-x64'])
  expect(latest().args.slice(-3)).toEqual(['-sns', '-fa', '-ng'])
  expect(manager.getActiveBackendInfo()).toEqual({
    flavorId: 'win-cpu-x64',
    accelerator: 'cpu',
    cpuFallback: true,
  })
  expect(log.join('\n')).toContain('inference probe error: failed to process audio')
  await expect(start({ modelPath: 'b', candidates: [] })).rejects.toThrow('with no launch candidates')
})

test('the only build is tried once more without the graphics card, unless macOS is too old for it', async () => {
  behaviours = { 'mac-metal-arm64': { exits: 3, says: 'no memory' } }
  const failure = 'whisper-server exited (code 3) before becoming ready.\n\nLast log lines:\nno memory'
  await expect(start({ candidates: [metal] })).rejects.toThrow(new Error(failure))
  expect(servers.map(([, { args }]) => args.includes('-ng'))).toEqual([false, true])

  manager = managerOn('darwin')
  behaviours = {
    'mac-metal-arm64': { exits: 1, says: 'built for macOS 14.0 which is newer than running OS' },
  }
  await expect(start({ candidates: [metal] })).rejects.toThrow(new UnsupportedWhisperOSVersionError('14.0'))
  expect(programs()).toHaveLength(3)
})

test('after a crash on the graphics card the next build serves for the rest of the run', async () => {
  await start()
  latest().stderr.write('VK_ERROR_DEVICE_LOST\n')
  await new Promise(setImmediate)
  latest().end(null, 'SIGKILL')
  await vi.waitFor(() => expect(manager.isRunning).toBe(false))
  const crash = { exitSignal: 'SIGKILL', backend: 'gpu', likelyOOM: true, likelyDriverCrash: true }
  await vi.waitFor(() => expect(manager.takeLastCrashInfo()).toMatchObject(crash))
  expect(manager.takeLastCrashInfo()).toBeNull()

  await start()
  latest().end(1)
  await vi.waitFor(() => expect(manager.takeLastCrashInfo()).toMatchObject({ backend: 'cpu' }))
  await start()
  expect(programs()).toEqual(['win-vulkan-x64', 'win-cpu-x64', 'win-cpu-x64'])
})

test('whoever ends a server that still starts leaves none behind, and can start it again', async () => {
  behaviours = { 'win-vulkan-x64': { isUnhealthy: true } }
  const cancelled = expect(start()).rejects.toThrow(WhisperServerStartCancelledError)
  await expect.poll(() => manager.isProcessAlive).toBe(true)
  const stopped = manager.stop()
  behaviours = {}
  const next = start()
  await Promise.all([cancelled, stopped, next])
  expect(programs()).toEqual(['win-vulkan-x64', 'win-vulkan-x64'])

  await passTime(clock, manager.quit())
  expect([manager.isProcessAlive, manager.getEndpoint()]).toEqual([false, null])
  await expect(start()).rejects.toThrow(WhisperServerStartCancelledError)
  expect(programs()).toHaveLength(2)
})

test('a server that never gets ready is ended by force', async () => {
  behaviours = { 'win-cpu-x64': { isUnhealthy: true, ignoresTermination: true } }
  await expect(start({ candidates: [cpu] })).rejects.toThrow('Timed out waiting for whisper-server /health')
  expect(latest().signals).toEqual(['SIGTERM', 'SIGKILL'])
})

test('what people say is in no log and in no report', async () => {
  await start({ verbose: true, candidates: [cpu] })
  latest().stdout.write('my secret')
  latest().stderr.write('[00:00:00.000 --> 00:00:02.000]  my secret\nout of memory\n')
  await new Promise(setImmediate)
  latest().end(1)
  await vi.waitFor(() => expect(manager.takeLastCrashInfo()).toMatchObject({ stderrTail: 'out of memory' }))
  expect(log.join('\n')).toContain('Spawning [win-cpu-x64 → cpu]: win-cpu-x64 -m base.bin')
  expect(log.join('\n')).not.toContain('secret')
})
