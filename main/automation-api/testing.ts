import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, vi } from 'vitest'
import { ModelDownloadManager } from '#main/model-library'
import { findFreePort } from '#main/model-runtime/process'
import { FakeEncryption, forgetListeners, invokeFromPage } from '#main/shell/testing'
import { channel, endWorkflow, prepareWorkflow, sent, until } from '#main/workflow/testing'
import type { AutomateServerState } from '#shared/automation'
import { removeFolder } from '#shared/lib/testing'
import { defaultLocalePreferences } from '#shared/localization'
import { defaultLocalAppSettings, type LocalAppSettings } from '#shared/settings'
import { AutomationApi } from './automation-api.ts'
import type { SpeechParts } from './speech/index.ts'

export let api: AutomationApi
export let folder: string
export let address: string
export let key: string
export let encryption: FakeEncryption
export let models: ModelDownloadManager
let settings: LocalAppSettings
let mayBringConnectors: boolean
/** The person's organization changes its mind. */
export const allowConnectors = (isAllowed: boolean): void => {
  mayBringConnectors = isAllowed
}
let mayBegin: boolean
/** New terms wait for the person, or are accepted. */
export const acceptTerms = (areAccepted: boolean): void => {
  mayBegin = areAccepted
}
/** Names the person's connectors. */
export const registeredServers = vi.fn(async () => ['notes'])
/** Is told where programs reach the server, when they need another address and key. */
export const onMove = vi.fn<(port: number) => void>()
/** Settings that programs have changed. */
export let applied: LocalAppSettings[]

/** The panel is closed until a test opens it. */
export let windows: SpeechParts['windows']
export const transcribeSamples = vi.fn<SpeechParts['transcriber']['transcribeSamples']>()

/** A second one on the same folder is the application after a restart. */
export const buildApi = (): AutomationApi =>
  new AutomationApi({
    dataFolder: folder,
    encryption,
    appVersion: '1.0.0',
    host: channel,
    models,
    settings: {
      current: () => settings,
      apply: async (changed) => {
        settings = changed
        applied.push(changed)
      },
      locales: () => defaultLocalePreferences,
    },
    mayBringConnectors: () => mayBringConnectors,
    mayBegin: () => mayBegin,
    registeredServers,
    onMove,
    speech: {
      windows,
      transcriber: { transcribeSamples },
      whisperStatus: () => 'ready',
      voiceLocale: () => 'de-DE',
      chosenInput: () => 'desk',
    },
    modelServer: {
      getActiveBackendInfo: () => ({ accelerator: 'cpu', cpuFallback: false }),
      getActiveContextSize: () => 16_384,
    },
  })

/** As on the page of the feature. */
export const switchApi = (isOn: boolean): Promise<AutomateServerState> =>
  invokeFromPage('automation-api-set-enabled', [isOn])

/** Before each test: a switched-on server in front of the assistant, whose worker the test plays. */
export const prepareApi = async (): Promise<void> => {
  prepareWorkflow()
  folder = mkdtempSync(join(tmpdir(), 'norvanta-api-'))
  encryption = new FakeEncryption()
  settings = defaultLocalAppSettings
  applied = []
  mayBringConnectors = true
  mayBegin = true
  registeredServers.mockClear()
  onMove.mockClear()
  windows = { panelWindow: null, panelWindowCloseHandlers: [] }
  models = new ModelDownloadManager({
    cacheDir: join(folder, 'models'),
    forkWorker: () => {
      throw new Error('Nothing is downloaded here')
    },
    detectDevice: () => Promise.reject(new Error('Unknown')),
  })
  api = buildApi()
  await api.server.setLaunchPort(await findFreePort())
  await api.setUser('ada')
  api.initializeListeners()
  ;({ endpoint: address, token: key } = await switchApi(true))
}

export const endApi = async (): Promise<void> => {
  await switchApi(false)
  forgetListeners()
  await endWorkflow()
  removeFolder(folder)
}

export const ask = (
  method: string,
  path: string,
  body?: unknown,
  { headers = {}, signal }: { headers?: Record<string, string>; signal?: AbortSignal } = {},
): Promise<Response> =>
  fetch(`${address}${path}`, {
    method,
    headers: { authorization: `Bearer ${key}`, ...headers },
    ...(body !== undefined && {
      body: typeof body === 'string' || body instanceof Blob ? body : JSON.stringify(body),
    }),
    ...(signal && { signal }),
  })

export const begun = async (index = 0): Promise<string> => {
  await until(() => sent('start').length).toBe(index + 1)
  const id = sent('start')[index]?.run.requestId
  expect(id).toMatch(/^automate-run-/)
  return id ?? ''
}
