import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { GpuVendors } from '#main/model-runtime/builds'
import { removeFolder } from '#shared/lib/testing'
import type { DeviceCapabilities } from '#shared/models'
import type { WhisperModelId } from '#shared/speech'
import {
  createModelProgressTracker,
  runnableWhisperModels,
  SharedWhisperServer,
  WhisperBuilds,
  WhisperServerStartCancelledError,
} from './index.ts'
import type { WhisperServerConfig } from './records.ts'

const [tiny, base, small, turbo] = [
  'whisper-tiny-q5_1',
  'whisper-base-q5_1',
  'whisper-small-q5_1',
  'whisper-large-v3-turbo-q5_0',
] as const

let folder: string
let here: Set<WhisperModelId>
let fetched: WhisperModelId[]
let started: WhisperServerConfig[]

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-whisper-'))
  here = new Set([base])
  fetched = []
  started = []
})
afterEach(() => removeFolder(folder))

const put = (...path: string[]): string => {
  const file = join(folder, ...path)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, '')
  return file
}

interface Computer extends Partial<DeviceCapabilities> {
  readonly vendors?: GpuVendors
  readonly vramMb?: number | null
}

const serverOn = ({ vendors = new Set(), vramMb = null, ...device }: Computer = {}) => {
  const places = { isPackaged: true, appPath: '', resourcesPath: folder, userData: join(folder, 'data') }
  const capabilities = {
    platform: 'windows',
    architecture: 'x64',
    gpuAvailable: true,
    cpuCores: 8,
    ramMb: 16_384,
    ...device,
  } as DeviceCapabilities
  return new SharedWhisperServer({
    builds: new WhisperBuilds(places, 'win32'),
    assets: {
      isModelDownloaded: (id) => here.has(id),
      ensureModel: async (id) => `${id}.bin`,
      prefetchModel: (id) => fetched.push(id),
    },
    server: {
      async ensureStarted(config) {
        started.push(config)
        return { host: '127.0.0.1', port: 1 }
      },
      getActiveBackendInfo: () => ({ flavorId: 'win-cpu-x64', accelerator: 'cpu', cpuFallback: true }),
    },
    detectDevice: async () => capabilities,
    detectGpuVendors: async () => vendors,
    detectVramMb: async () => {
      if (vramMb === null) throw new Error('Nobody knows')
      return vramMb
    },
  })
}

const nvidia: GpuVendors = new Set(['nvidia'])

test.each<[string, Computer, WhisperModelId, WhisperModelId]>([
  ['little memory', { ramMb: 6144, cpuCores: 16 }, tiny, tiny],
  ['few cores', { cpuCores: 3, vendors: nvidia, vramMb: 8192 }, tiny, tiny],
  ['memory that nobody knows', { ramMb: 0, cpuCores: 16 }, base, base],
  ['enough of both', {}, base, small],
  ['an Apple Silicon Mac', { platform: 'mac', architecture: 'arm64' }, base, turbo],
  ['a smaller one', { platform: 'mac', architecture: 'arm64', ramMb: 16_383 }, base, small],
  ['a good graphics card', { vendors: nvidia, vramMb: 4096, cpuCores: 4 }, base, turbo],
  ['one whose memory nobody knows', { vendors: nvidia, cpuCores: 6, ramMb: 32_768 }, base, base],
])('the models for a computer with %s', async (_, computer, defaultId, maxId) => {
  expect(await serverOn(computer).resolveDictationModelTiers()).toEqual({ defaultId, maxId })
  expect(runnableWhisperModels(maxId).at(-1)).toBe(maxId)
})

test('the server runs what the person chose once that is here', async () => {
  const program = put('whisper/win-vulkan-x64/bin/whisper-server.exe')
  put('data/storage/whisper-bin/win-cuda-x64/whisper-server.exe')
  const vadModelPath = put('whisper/models/ggml-silero-v5.1.2.bin')
  const server = serverOn()
  expect(await server.ensureSharedWhisperServer({ modelChoice: small })).toMatchObject({
    modelId: base,
    modelPath: `${base}.bin`,
    threads: 4,
    backendInfo: { flavorId: 'win-cpu-x64', modelId: base },
  })
  expect(started).toEqual([
    {
      candidates: [{ flavorId: 'win-vulkan-x64', serverBinaryPath: program, accelerator: 'vulkan' }],
      modelPath: `${base}.bin`,
      threads: 4,
      language: 'en',
      vadModelPath,
      verbose: false,
    },
  ])
  expect(fetched).toEqual([small])
  here.add(small)
  const models = []
  for (const modelChoice of [small, turbo, 'auto'])
    models.push((await server.ensureSharedWhisperServer({ modelChoice, languageCode: 'de' })).modelId)
  expect(models).toEqual([small, base, base])
  expect(fetched).toEqual([small])
  expect(started.at(-1)?.language).toBe('de')

  await serverOn({ vendors: nvidia }).ensureSharedWhisperServer()
  expect(started.at(-1)?.candidates.map(({ flavorId }) => flavorId)).toEqual([
    'win-cuda-x64',
    'win-vulkan-x64',
  ])
})

test('nothing starts without a build, nor for somebody who needs it no more', async () => {
  await expect(serverOn({ platform: 'linux' }).ensureSharedWhisperServer()).rejects.toThrow('No runnable')
  put('whisper/win-cpu-x64/whisper-server.exe')
  await expect(serverOn().ensureSharedWhisperServer({ isCancelled: () => true })).rejects.toThrow(
    WhisperServerStartCancelledError,
  )
  expect(started).toEqual([])
})

test('the bar of a download never goes back', () => {
  const track = createModelProgressTracker()
  const shown = [
    track({ status: 'progress', progress: 50 }),
    track({ status: 'extracting', progress: 0 }),
    track({ status: 'progress', progress: 10 }),
    track({ status: 'ready' }),
  ]
  expect(shown.map(({ progress }) => progress)).toEqual([47.5, 95, 95, 100])
})
