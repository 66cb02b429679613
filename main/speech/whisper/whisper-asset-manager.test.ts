import { existsSync, mkdirSync, mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { DownloadCancelledError } from '#main/downloads'
import type { DownloadRequest } from '#main/downloadWorker'
import { fakeFork } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import type { DeviceCapabilities } from '#shared/models'
import { readWhisperSource } from '#shared/speech'
import { WhisperAssetManager, type WhisperAssetProgress } from './index.ts'

const [base, small] = ['whisper-base-q5_1', 'whisper-small-q5_1'] as const
const cuda = 'win-cuda-x64'
const digest = 'a'.repeat(64)

let folder: string
let forks: ReturnType<typeof fakeFork<DownloadRequest>>

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-whisper-'))
  forks = fakeFork()
})
afterEach(() => removeFolder(folder))

const managerWith = (env: Partial<Record<string, string>> = {}) =>
  new WhisperAssetManager({
    builds: {
      downloadedWhisperRoot: join(folder, 'bin'),
      resolveFlavorLadder: () => [cuda, 'win-cpu-x64'],
    },
    source: readWhisperSource(env, 'https://files.test'),
    modelCacheDir: join(folder, 'models'),
    forkWorker: forks.fork,
    platform: 'win32',
  })
const put = (...path: string[]): string => {
  const file = join(folder, ...path)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, 'content')
  return file
}
const asked = () => (forks.processes.length > 0 ? forks.latest().received : [])
const say = (message: object) => forks.latest().emit('message', message)

test('a model is fetched once for everybody who waits for it', async () => {
  const manager = managerWith()
  const told: WhisperAssetProgress[][] = [[], []]
  const [one, other] = told.map((steps) => manager.ensureModel(base, (step) => steps.push(step)))
  await expect.poll(() => asked().length).toBe(1)
  expect(asked()).toEqual([
    {
      type: 'download-archive',
      requestId: base,
      url: `https://files.test/voice/whisper/${base}.zip`,
      folder: join(folder, 'models'),
      contentPath: `${base}/ggml-base-q5_1.bin`,
    },
  ])
  const bytes = { status: 'progress', downloadedBytes: 5, totalBytes: 20, bytesPerSecond: 1 }
  say({ type: 'progress', requestId: base, progress: bytes })
  say({ type: 'progress', requestId: base, progress: { status: 'extracting', progress: 7 } })
  const file = put('models', base, 'ggml-base-q5_1.bin')
  say({ type: 'done', requestId: base })
  expect([await one, await other, await manager.ensureModel(base)]).toEqual([file, file, file])
  const steps = [
    { status: 'progress', progress: 25 },
    { status: 'extracting', progress: 7 },
    { status: 'ready' },
  ]
  expect(told).toEqual([steps, steps])

  writeFileSync(file, '')
  expect(manager.isModelDownloaded(base), 'Its content was lost').toBe(false)
})

test('an archive without the model is told as a failure, and the next try fetches it again', async () => {
  const manager = managerWith()
  const ensured = manager.ensureModel(base)
  await expect.poll(() => asked().length).toBe(1)
  say({ type: 'done', requestId: base })
  await expect(ensured).rejects.toThrow('was not found')
  manager.ensureModel(base).catch(() => undefined)
  await expect.poll(() => asked().length).toBe(2)
})

test('a chosen model goes on coming when the others are cancelled', async () => {
  const manager = managerWith()
  const [cancelled] = [manager.ensureModel(base), manager.ensureModel(small)]
  await expect.poll(() => asked().length).toBe(2)
  manager.cancelModelDownloads(small)
  expect(asked().slice(2)).toEqual([{ type: 'cancel', requestId: base }])
  say({ type: 'cancelled', requestId: base })
  await expect(cancelled).rejects.toThrow(DownloadCancelledError)
})

test('a build for the graphics card comes only if it is known what it must be', async () => {
  const device = {} as DeviceCapabilities
  expect(await managerWith().prefetchBestFlavor(device, new Set())).toBeNull()
  expect(forks.processes).toHaveLength(0)

  const fetched = managerWith({ WHISPER_CUDA_SHA256: digest }).prefetchBestFlavor(device, new Set())
  await expect.poll(() => asked().length).toBe(1)
  expect(asked()[0]).toMatchObject({ folder: join(folder, 'bin', cuda), sha256: digest })
  put('bin', cuda, 'whisper-server.exe')
  say({ type: 'done', requestId: cuda })
  expect(await fetched).toBe(cuda)

  put('bin', 'win-cpu-x64.downloading', 'half')
  put('models', `${base}.downloading`, 'half')
  put('models', small, 'ggml-small-q5_1.bin')
  await managerWith().cleanupStale()
  expect(readdirSync(join(folder, 'bin'))).toEqual([cuda])
  expect(readdirSync(join(folder, 'models'))).toEqual([small])
  await managerWith({ WHISPER_CUDA_TAG: 'newer' }).cleanupStale()
  expect(existsSync(join(folder, 'bin', cuda))).toBe(false)
})
