import { mkdtempSync, readdirSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DownloadRequest } from '#main/downloadWorker'
import type { MainWindow } from '#main/shell/ipc'
import { fakeFork, forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import type { DeviceCapabilities, WorkflowCapability } from '#shared/models'
import {
  ModelDownloadManager,
  registerModelRequests,
  registerStorageRequests,
  registerWorkflowModelRequests,
} from './index.ts'

let cacheDir: string
let forks: ReturnType<typeof fakeFork<DownloadRequest>>
let models: ModelDownloadManager
let capability: WorkflowCapability
let told: unknown[][]
const server = {
  stop: vi.fn(async () => undefined),
  getActiveModelPath: () => join(cacheDir, 'owl/owl.gguf'),
}
const shell = { showItemInFolder: vi.fn() }

beforeEach(() => {
  forgetListeners()
  vi.clearAllMocks()
  cacheDir = mkdtempSync(join(tmpdir(), 'norvanta-requests-'))
  forks = fakeFork()
  told = []
  capability = { supported: true }
  models = new ModelDownloadManager({
    cacheDir,
    forkWorker: forks.fork,
    detectDevice: async () => ({ cpuCores: 16, cpuName: '' }) as DeviceCapabilities,
  })
  const send = (...message: unknown[]) => told.push(message)
  const mainWindow = { isDestroyed: () => false, webContents: { send } } as unknown as MainWindow
  const windows = { mainWindow, panelWindow: null }
  registerModelRequests(models, windows)
  registerWorkflowModelRequests(models, windows, async () => capability)
  const recommender = { recommendModelsForThisDevice: async () => [] }
  registerStorageRequests({ models, recommender, server, windows, shell })
})
afterEach(() => removeFolder(cacheDir))

const sendCatalogue = () => {
  const owl = { name: 'Owl', fileUrl: 'https://models.test/owl.gguf', fileFormat: 'gguf', isDisabled: false }
  sendFromPage('models-catalogue', [{ models: [owl], preferredModelName: 'Owl' }])
}
const settle = () => new Promise((resolve) => setTimeout(resolve, 20))

test('a model for workflows waits for the catalogue, and how it fares is noted for those who want that', async () => {
  sendFromPage('usage-metrics-switched', [true])
  capability = { supported: false }
  sendFromPage('models-download-for-workflows', [])
  await settle()
  capability = { supported: true }
  sendFromPage('models-download-for-workflows', [])
  sendFromPage('models-download-for-workflows', [])
  await settle()
  expect(forks.processes).toHaveLength(0)
  sendCatalogue()
  await expect.poll(() => forks.processes.length).toBe(1)
  forks.latest().emit('message', { type: 'error', requestId: 'owl', message: 'cut' })
  const failed = { status: 'error', failure: { reason: 'failed' }, modelName: 'Owl' }
  await expect.poll(() => told).toEqual([['models-workflow-load-update', failed]])

  const path = join(cacheDir, 'perf/runs.jsonl')
  await expect.poll(() => invokeFromPage('models-show-metrics', [])).toEqual({ path, isShown: true })
  // The file is there a moment before its first line.
  await expect
    .poll(() => JSON.parse(readFileSync(path, 'utf8') || 'null'))
    .toMatchObject({
      phase: 'workflow_model_download_error',
      error_message: 'cut',
      workflow_model_download_pre_rss_bytes: expect.any(Number),
    })
  expect(await invokeFromPage('models-clear-metrics', [])).toBe(true)
  expect(await invokeFromPage('models-show-metrics', [])).toBeNull()
})

test('whether a model is offered is asked anew of the cloud', async () => {
  expect(await invokeFromPage('models-is-offered', []), 'Nobody knows it yet').toBe(true)
  sendFromPage('models-catalogue', [{ models: [], preferredModelName: null }])
  await expect.poll(() => invokeFromPage('models-is-offered', [])).toBe(false)
  for (const isOffered of [false, true]) {
    const answer = invokeFromPage('models-ask-again', [])
    await expect.poll(() => told.splice(0)).toEqual([['models-catalogue-wanted']])
    if (isOffered) sendCatalogue()
    else sendFromPage('models-catalogue', [{ models: [], preferredModelName: null }])
    expect(await answer).toBe(isOffered)
  }
})

test('what waits for the catalogue goes with the person who asked for it', async () => {
  sendFromPage('models-download-for-workflows', [])
  await settle()
  await models.endSession()
  sendCatalogue()
  await settle()
  expect(forks.processes).toHaveLength(0)
})

test('a model that runs is ended before it is deleted, and a name that nobody has does nothing', async () => {
  sendCatalogue()
  sendFromPage('models-download', ['nobody'])
  expect(await invokeFromPage('models-delete', ['nobody'])).toBe(false)
  expect([server.stop.mock.calls.length, told]).toEqual([0, []])
  expect(await invokeFromPage('models-delete', ['Owl'])).toBe(true)
  expect(server.stop).toHaveBeenCalledOnce()
  expect(await invokeFromPage('models-clear-cache', [])).toBe(true)
  expect(told).toEqual([['models-deleted', 'Owl'], ['models-cache-cleared']])
  expect(readdirSync(cacheDir)).toEqual([])
})
