import { mkdirSync, mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { DownloadRequest } from '#main/downloadWorker'
import { fakeFork } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { type DeviceCapabilities, type LlamaBuildUpdate, readLlamaBuildSource } from '#shared/models'
import { LlamaBinaryManager } from './index.ts'

const flavor = 'win-cuda-x64'
const device = {} as DeviceCapabilities
let root: string
let forks: ReturnType<typeof fakeFork<DownloadRequest>>
let told: LlamaBuildUpdate[]

const managerFor = (downloadUrl = 'https://files.test', tag = 'b2') =>
  new LlamaBinaryManager({
    builds: {
      downloadedLlamaRoot: root,
      resolveFlavorLadder: () => [flavor, 'win-vulkan-x64', 'win-cpu-x64'],
    },
    source: readLlamaBuildSource({ LLAMA_CUDA_TAG: tag }, downloadUrl),
    forkWorker: forks.fork,
    broadcast: (update) => told.push(update),
    platform: 'win32',
  })
const put = (folder: string, files: Readonly<Record<string, string>>) => {
  mkdirSync(join(root, folder, 'bin'), { recursive: true })
  for (const [name, content] of Object.entries(files)) writeFileSync(join(root, folder, name), content)
}
/** Does as the worker that has unpacked the archive. */
const bring = async (program: string) => {
  await expect.poll(() => forks.processes.length && forks.latest().received.length).toBe(1)
  put(flavor, { [program]: '' })
  forks.latest().emit('message', { type: 'done', requestId: flavor })
}

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'norvanta-builds-'))
  forks = fakeFork()
  told = []
})
afterEach(() => removeFolder(root))

test('the best build for the computer is fetched once, and again when another is wanted', async () => {
  const manager = managerFor()
  const fetched = manager.prefetchBestFlavor(device, new Set())
  const joined = manager.ensureFlavorDownloaded(flavor)
  await bring('bin/llama-server.exe')
  expect(forks.latest().received).toEqual([
    {
      type: 'download-archive',
      requestId: flavor,
      url: 'https://files.test/gen-ai/runtimes/b2/llama-b2-bin-win-cuda-x64.zip',
      folder: join(root, flavor),
    },
  ])
  expect([await fetched, await joined]).toEqual([flavor, join(root, flavor, 'bin/llama-server.exe')])
  expect(told).toEqual([{ flavorId: flavor, status: 'ready' }])
  expect(await managerFor().prefetchBestFlavor(device, new Set())).toBeNull()

  put('slots', { a: '' })
  put('other.downloading', { a: '' })
  await managerFor('https://files.test', 'b3').cleanupStale()
  expect(readdirSync(root)).toEqual(['slots'])
  expect(await manager.ensureFlavorDownloaded('win-cpu-x64')).toBeNull()
})

test('an archive without the program leaves nothing, and the shipped builds go on serving', async () => {
  const fetched = managerFor().prefetchBestFlavor(device, new Set())
  await bring('bin/readme.txt')
  expect(await fetched).toBeNull()
  expect(readdirSync(root)).toEqual([])
})

test('a program that nothing vouches for isn’t fetched over a line that anybody can change', async () => {
  await expect(managerFor('http://files.test').ensureFlavorDownloaded(flavor)).rejects.toThrow(
    'Nothing vouches',
  )
  expect(forks.processes).toHaveLength(0)
  void managerFor('http://127.0.0.1:1')
    .ensureFlavorDownloaded(flavor)
    .catch(() => undefined)
  await expect.poll(() => forks.processes.length).toBe(1)
})
