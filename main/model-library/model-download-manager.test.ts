import { existsSync, mkdirSync, mkdtempSync, readdirSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { DownloadCancelledError } from '#main/downloads'
import type { DownloadMessage, DownloadRequest, FileDownload } from '#main/downloadWorker'
import { fakeFork } from '#main/shell/testing'
import type { GenAIModelConfig } from '#shared/cloud'
import { removeFolder } from '#shared/lib/testing'
import type { DeviceCapabilities, DownloadProgress } from '#shared/models'
import { ModelDownloadManager } from './index.ts'

let cacheDir: string
let forks: ReturnType<typeof fakeFork<DownloadRequest>>
let models: ModelDownloadManager

const model = (name: string, more: Partial<GenAIModelConfig> = {}): GenAIModelConfig => ({
  name,
  fileUrl: `https://models.test/${name}.gguf`,
  fileFormat: 'gguf',
  isDisabled: false,
  ...more,
})
const offer = (...offered: GenAIModelConfig[]) => models.receiveCatalogue(offered)
const put = (path: string, content = 'GGUF and so on') => {
  mkdirSync(join(cacheDir, dirname(path)), { recursive: true })
  writeFileSync(join(cacheDir, path), content)
}
const ensure = (name: string, onProgress?: (progress: DownloadProgress) => void) =>
  models.ensureModelByDescriptor(models.resolveDescriptor(name), onProgress)

/** What the worker was last asked for, once it was asked so many times. */
const asked = async (count = 1): Promise<DownloadRequest> => {
  await expect.poll(() => (forks.processes.length > 0 ? forks.latest().received.length : 0)).toBe(count)
  return forks.latest().received.at(-1) as DownloadRequest
}
const answer = (message: DownloadMessage) => forks.latest().emit('message', message)
/** Does as the worker that has fetched the file. */
const bring = (request: DownloadRequest, content?: string) => {
  const { folder, fileName, requestId } = request as FileDownload
  put(join(folder.slice(cacheDir.length), String(fileName)), content)
  answer({ type: 'done', requestId })
}

beforeEach(() => {
  cacheDir = mkdtempSync(join(tmpdir(), 'norvanta-models-'))
  forks = fakeFork()
  models = new ModelDownloadManager({
    cacheDir,
    forkWorker: forks.fork,
    detectDevice: async () => ({ cpuCores: 16, cpuName: '' }) as DeviceCapabilities,
  })
  models.cleanUp()
})
afterEach(() => removeFolder(cacheDir))

test('callers who come meanwhile share a download, and what no catalogue offers goes after it', async () => {
  for (const path of [
    'gone/gone.gguf',
    'kept/kept.gguf',
    'perf/runs.jsonl',
    'gemma-4-E4B-it-Q4_K_M/a',
    'x.downloading/a',
  ])
    put(path)
  await offer(model('owl'), model('kept'))
  const heard: DownloadProgress[][] = [[], []]
  const both = heard.map((list) => ensure('owl', (progress) => list.push(progress)))
  const request = await asked()
  answer({ type: 'progress', requestId: 'owl', progress: { status: 'verifying' } })
  bring(request)
  expect(await Promise.all(both)).toEqual([join(cacheDir, 'owl'), join(cacheDir, 'owl')])
  expect(heard).toEqual([[{ status: 'verifying' }], [{ status: 'verifying' }]])
  expect([await models.getDownloadedModelNames(), forks.processes.length]).toEqual([['owl', 'kept'], 1])
  await expect.poll(() => readdirSync(cacheDir).includes('gone')).toBe(false)
  expect(readdirSync(cacheDir)).toEqual(
    expect.arrayContaining(['kept', 'owl', 'perf', 'gemma-4-E4B-it-Q4_K_M']),
  )
})

test('a damaged model isn’t used but fetched anew, and what isn’t a model is refused', async () => {
  await offer(model('owl'))
  put('owl/owl.gguf', '')
  expect(await models.getSelectedModel(false)).toBeNull()
  const first = ensure('owl')
  bring(await asked())
  await first
  expect(await models.getSelectedModel(false)).toMatchObject({ id: 'owl' })

  for (const damaged of ['GGUF and', 'GGUF xxx so on']) {
    put('owl/owl.gguf', damaged)
    expect(await models.getDownloadedModelNames()).toEqual([])
  }
  const second = ensure('owl')
  bring(await asked(2), '<html>Please pay for the network</html>')
  await expect(second).rejects.toThrow("What came for owl can't be used: This is no model")
  expect(await models.getDownloadedModelNames()).toEqual([])
})

test('what makes a model see comes after it, and is looked for again later; without it the model runs', async () => {
  await offer(model('owl', { visionProjectorFileUrl: 'https://models.test/mmproj-owl.gguf' }))
  const first = ensure('owl')
  bring(await asked())
  expect(await asked(2)).toMatchObject({ requestId: 'owl::mmproj', fileName: 'mmproj-owl.gguf' })
  answer({ type: 'error', requestId: 'owl::mmproj', message: 'cut' })
  await first
  // Nobody waits for it any more.
  await ensure('owl')
  await ensure('owl')
  bring(await asked(3))
  await expect.poll(() => existsSync(join(cacheDir, 'owl/mmproj-owl.gguf'))).toBe(true)
  await ensure('owl')
  await asked(3)
})

test('a full disk is told before anything is fetched, and what is here already needs no room', async () => {
  await offer(model('owl', { fileSizeMb: 10 ** 12 }))
  await expect(ensure('owl')).rejects.toMatchObject({
    message: expect.stringMatching(
      /^Not enough space on device — needs 1074218750.0 GB but only .* Free up space and try again.$/,
    ),
    failure: { reason: 'no-space', requiredMb: 1.1 * 10 ** 12 },
  })
  expect(await models.preferredOrDefaultModelFitsOnDisk()).toBe(false)
  expect(forks.processes).toHaveLength(0)

  await offer(model('owl', { fileSizeMb: 10 ** 6 }))
  expect(await models.preferredOrDefaultModelFitsOnDisk()).toBe(false)
  put('owl/owl.gguf.part')
  // It takes no room, as nothing is written into it.
  truncateSync(join(cacheDir, 'owl/owl.gguf.part'), 1.1 * 10 ** 6 * 1024 ** 2)
  expect(await models.preferredOrDefaultModelFitsOnDisk()).toBe(true)
})

test('a killed worker fails those who wait, and the next request has a new one', async () => {
  await offer(model('owl'))
  const first = ensure('owl')
  await asked()
  forks.latest().emit('exit', 137)
  await expect(first).rejects.toThrow('exited unexpectedly (code 137) while downloading owl')
  const second = ensure('owl')
  await expect.poll(() => forks.processes.length).toBe(2)
  bring(await asked())
  await second
})

test.each<[string, () => unknown, boolean]>([
  ['A cancel', () => models.cancelDownload('owl'), true],
  ['A cancel of everything', () => models.cancelAllDownloads(), true],
  ['Deleting the model', () => models.deleteModel('owl'), true],
  ['A sign-out', () => models.endSession(), false],
])('%s ends a download for everybody who waits', async (_, end, isWorkerTold) => {
  await offer(model('owl'))
  const waiting = ensure('owl')
  await asked()
  const ended = end()
  if (isWorkerTold) {
    expect(await asked(2)).toEqual({ type: 'cancel', requestId: 'owl' })
    answer({ type: 'cancelled', requestId: 'owl' })
  } else {
    expect(forks.latest().killed).toBe(1)
    forks.latest().emit('exit', 0)
  }
  await expect(waiting).rejects.toThrow(DownloadCancelledError)
  await ended
})

test('a model is deleted with all its files, by its name', async () => {
  put('owl-4b/owl-4b.gguf')
  put('owl-4b/mmproj.gguf')
  put('perf/runs.jsonl')
  await offer(model('Owl', { fileUrl: 'https://models.test/owl-4b.gguf' }), model('other'))
  expect([await models.deleteModel('nobody'), await models.deleteModel('Owl')]).toEqual([false, true])
  put('other/other.gguf')
  expect(await models.deleteAllModels()).toBe(true)
  expect(readdirSync(cacheDir)).toEqual(['perf'])
})
