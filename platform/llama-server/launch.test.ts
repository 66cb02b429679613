import { existsSync, mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { FlavorFailures, LlamaBuilds, LoadHistory } from '#main/model-runtime/builds'
import { GpuEnvironmentReader } from '#main/model-runtime/diagnostics'
import { answersToKey, LeftoverServer } from '#main/model-runtime/process'
import { type LlamaLaunchConfig, LlamaServerManager } from '#main/model-runtime/server'
import { DictationRewrite, generateRewrite } from '#main/speech/rewrite'
import { systemClock } from '#shared/lib'
import { removeFolder } from '#shared/lib/testing'
import type { DeviceCapabilities, LlamaEndpoint } from '#shared/models'
import { type PracticeModel, practiceModel } from './practice-model.ts'

/** The application's own code starts what plays the server, as it starts the real one. */

const resourcesPath = fileURLToPath(new URL('../resources', import.meta.url))
const app = { getGPUInfo: async () => ({}) }

let folder: string
let manager: LlamaServerManager
let leftover: LeftoverServer
let builds: LlamaBuilds

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-launch-'))
  const places = { isPackaged: true, appPath: folder, resourcesPath, userData: folder }
  builds = new LlamaBuilds(app, places, 'win32')
  leftover = new LeftoverServer(join(folder, 'running.json'), answersToKey)
  manager = new LlamaServerManager({
    leftover,
    failures: new FlavorFailures(folder),
    history: new LoadHistory(folder),
    environment: new GpuEnvironmentReader({
      app,
      screen: { getAllDisplays: () => [] },
      platform: 'linux',
      env: {},
      llamaTag: '',
    }),
    driverKey: async () => '',
    platform: 'win32',
    env: process.env,
  })
})
afterEach(async () => {
  await manager.quit()
  removeFolder(folder)
})

const configOf = (model: Omit<PracticeModel, 'name'>, gpuAvailable = false): LlamaLaunchConfig => {
  const modelPath = join(folder, 'model.gguf')
  writeFileSync(modelPath, practiceModel({ name: 'Practice', ...model }))
  const device = { platform: 'windows', architecture: 'x64', gpuAvailable } as DeviceCapabilities
  return { candidates: builds.resolveLaunchCandidates(device, new Set()), modelPath, contextSize: 8192 }
}

const ask = ({ host, port, apiKey }: LlamaEndpoint, content: string) =>
  fetch(`http://${host}:${port}/v1/chat/completions`, {
    method: 'POST',
    headers: { authorization: `Bearer ${apiKey}` },
    body: JSON.stringify({ messages: [{ role: 'user', content }], stream: true }),
  }).then((response) => response.text())

const isRunning = (pid: number): boolean => {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

/** What is known of a server's loss, which is told once its last words have come. */
const loss = () => vi.waitUntil(() => manager.takeLastCrashInfo(), { timeout: 30_000 })

test('a server that is killed while it writes is started again, and none is left at the end', async () => {
  const config = configOf({
    rules: [{ when: 'die', says: 'one two three', breaksAfter: 2, killed: 'SIGKILL' }, { says: 'Hello' }],
  })
  const first = await manager.ensureStarted(config)
  await expect(ask(first, 'die')).rejects.toThrow()
  expect(await loss()).toMatchObject({
    exitSignal: 'SIGKILL',
    likelyOOM: true,
    backend: 'cpu',
  })
  expect(await ask(await manager.ensureStarted(config), 'hello')).toContain('Hello')
  const pid = manager.getPid() ?? 0
  expect(isRunning(pid)).toBe(true)
  await manager.quit()
  expect(isRunning(pid)).toBe(false)
})

test('a long dictation is rewritten; a model that drifts, is slow or fails changes nothing', async () => {
  const meant = 'On Monday we meet in the garden, and everybody brings a chair and something to eat.'
  const endpoint = await manager.ensureStarted(
    configOf({
      rules: [
        { when: 'well', says: `Here is the rewritten text:\n\n"${meant}"` },
        {
          when: 'drift',
          says: 'Gardens need water every morning, above all in summer when it hardly rains.',
        },
        { when: 'silence', says: meant, delayMs: 60_000 },
        { when: 'stall', says: meant, wordDelayMs: 60_000 },
        { when: 'refuse', fails: { status: 500, message: 'Out of memory' } },
        { when: 'break', says: meant, breaksAfter: 12 },
        { when: 'endless', says: `${meant} `.repeat(60) },
      ],
    }),
  )
  let patienceMs = 20_000
  const rewriter = new DictationRewrite({
    isEnabled: () => true,
    getEndpoint: async () => endpoint,
    getSlotContextSize: () => manager.getActiveContextSize(),
    holdInteractive: () => manager.holdInteractive(),
    generate: (task) => generateRewrite(task, patienceMs, patienceMs),
  })
  const dictate = async (word: string) => {
    const said = ` um on friday no on monday we meet in the garden and uh everybody brings a chair and something to eat`
    const text = `${said} and that is all I wanted to say today so see you there ${word}`
    const result = await rewriter.rewrite(text)
    return { ...result, text: result.text === text ? 'as said' : result.text }
  }
  expect(await dictate('well')).toMatchObject({ text: ` ${meant}`, rewritten: true })
  const failures = Object.entries({
    drift: 'rejected',
    silence: 'timeout',
    stall: 'timeout',
    refuse: 'failed',
    break: 'failed',
    endless: 'rejected',
  })
  for (const [word, skipped] of failures) {
    // Whoever only waits for a slow model needn't wait long; every other answer may be late on a busy machine.
    patienceMs = skipped === 'timeout' ? 1000 : 20_000
    expect([word, await dictate(word)]).toMatchObject([word, { text: 'as said', rewritten: false, skipped }])
  }
  expect(manager.getPriority()).toBe('background')
})

const real = process.env.NORVANTA_LLAMA_SERVER
const realModel = real && readdirSync(dirname(real)).find((name) => name.endsWith('.gguf'))

test.runIf(real && realModel)('the real server takes every option, and tells what it holds', async () => {
  const { candidates } = configOf({ rules: [] }, true)
  const config = {
    candidates,
    modelPath: join(dirname(real ?? ''), realModel ?? ''),
    slotSavePath: join(folder, 'slots'),
    fitMinContextSize: 4096,
    lazyReads: true,
    parallel: 2,
  }
  const endpoint = await manager.ensureStarted({ ...config, cacheTypeK: 'q8_0', cacheTypeV: 'q8_0' })
  expect(endpoint).toMatchObject({ slotSaveDir: config.slotSavePath, slotSnapshotKey: expect.any(String) })
  expect(manager.getActiveBackendInfo().flavorId).toBe('win-vulkan-x64')
  expect(manager.getActiveContextSize()).toBeGreaterThanOrEqual(4096)
  const pid = manager.getPid() ?? 0
  await manager.quit()
  expect(isRunning(pid)).toBe(false)
})

test('what a killed run of Norvanta left behind is ended by the next', async () => {
  await manager.ensureStarted(configOf({ rules: [] }))
  await leftover.end()
  expect(await loss()).toMatchObject({ exitSignal: 'SIGKILL' })
  await expect.poll(() => existsSync(join(folder, 'running.json'))).toBe(false)
})

test('a server that hangs while it is being ended doesn’t outlive the application', async () => {
  await manager.ensureStarted(configOf({ rules: [] }))
  const pid = manager.getPid() ?? 0
  process.kill(pid, 'SIGSTOP')
  // The time that it has while the application goes on is never over here.
  const { after } = systemClock
  vi.spyOn(systemClock, 'after').mockImplementation((milliseconds, callback) =>
    milliseconds > 1000 ? () => undefined : after(milliseconds, callback),
  )
  onTestFinished(() => void vi.restoreAllMocks())
  void manager.stop()
  await expect.poll(() => manager.getPid()).toBe(null)
  expect(manager.isProcessAlive).toBe(true)
  await manager.quit()
  expect(() => process.kill(pid, 0)).toThrow()
})

test('the next build takes over where the graphics card fails, with the cache that the model accepts', async () => {
  const start = [
    { on: 'gpu', isMute: true },
    { cacheType: 'q8_0', exits: 1 },
  ] as const
  const config = configOf({ rules: [], start }, true)
  expect(config.candidates.map(({ flavorId }) => flavorId)).toEqual(['win-vulkan-x64', 'win-cpu-x64'])
  await manager.ensureStarted({ ...config, cacheTypeK: 'q8_0', cacheTypeV: 'q8_0' })
  expect(manager.getActiveBackendInfo().flavorId).toBe('win-cpu-x64')
  expect(manager.getActiveKvCacheTypes().cacheTypeK).toBe('f16')
})

test('a window that the memory doesn’t hold fails, and the one before comes back', async () => {
  const config = configOf({ rules: [], memoryMib: 100, kibPerToken: 10 })
  await manager.ensureStarted(config)
  await manager.ensureStarted({ ...config, contextSize: 32_768, minContextSize: 32_768 })
  expect(manager.getActiveContextSize()).toBe(8192)
  await manager.stop()
  await expect(manager.ensureStarted({ ...config, contextSize: 32_768 })).rejects.toThrow(
    'failed to allocate buffer for kv cache',
  )
})
