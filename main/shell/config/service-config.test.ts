import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DEFAULT_LOCAL_CLOUD_URL, localClient, localCloudConfig } from '#shared/config'
import { removeFolder } from '#shared/lib/testing'
import { readServiceConfig } from './service-config.ts'

let folder: string
let file: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-config-'))
  file = join(folder, 'config.json')
})

afterEach(() => {
  removeFolder(folder)
  vi.restoreAllMocks()
})

test('without configuration it is the cloud on this computer, at the address of npm start', () => {
  expect(readServiceConfig({}, file)).toEqual(localCloudConfig(DEFAULT_LOCAL_CLOUD_URL))
  expect(readServiceConfig({ NORVANTA_LOCAL_CLOUD_URL: 'http://127.0.0.1:9' }, file)).toEqual(
    localCloudConfig('http://127.0.0.1:9'),
  )
})

test('the environment goes before the file, and the rest is taken to be at the same address', () => {
  writeFileSync(
    file,
    JSON.stringify({ apiUrl: 'https://cloud.example/', clientId: 'from file', clientSecret: 's' }),
  )
  const config = readServiceConfig(
    { NORVANTA_CLIENT_ID: 'from environment', NORVANTA_STUN_SERVERS: 'stun:a, stun:b' },
    file,
  )
  expect(config).toMatchObject({
    apiUrl: 'https://cloud.example',
    analyticsUrl: 'https://cloud.example',
    clientId: 'from environment',
    clientSecret: 's',
    stunServers: ['stun:a', 'stun:b'],
  })
  // Nobody is led to a page that nobody has named.
  expect(config).not.toHaveProperty('contactUrl')
  const named = { NORVANTA_API_URL: 'https://cloud.example', NORVANTA_IOS_APP_URL: 'https://apps.example/1' }
  expect(readServiceConfig(named, file).iosAppUrl).toBe('https://apps.example/1')
})

test("what an installed build brings counts where the person's own file is silent", () => {
  const brought = join(folder, 'brought.json')
  const build = {
    apiUrl: 'https://cloud.example',
    clientId: 'build',
    clientSecret: 's',
    portalUrl: 'https://a.example',
  }
  writeFileSync(brought, JSON.stringify(build))
  expect(readServiceConfig({}, file, brought)).toMatchObject(build)
  writeFileSync(file, JSON.stringify({ portalUrl: 'https://b.example' }))
  expect(readServiceConfig({}, file, brought)).toMatchObject({ ...build, portalUrl: 'https://b.example' })
})

test("a configured cloud never gets the local cloud's identity, and a missing one is said", () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const config = readServiceConfig({ NORVANTA_API_URL: 'https://cloud.example' }, file)
  expect(JSON.stringify(config)).not.toContain(localClient.clientSecret)
  expect(config.clientId).toBe('')
  expect(error).toHaveBeenCalledOnce()
})

test.each(['{"apiUrl": "https://clo', '[]', 'null', '{"apiUrl": "file:///etc", "clientId": 7}'])(
  'the unusable file %s is left aside without its content in the log',
  (content) => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    writeFileSync(file, content)
    expect(readServiceConfig({}, file)).toEqual(localCloudConfig(DEFAULT_LOCAL_CLOUD_URL))
    if (content.includes('"')) expect(warn).toHaveBeenCalled()
    expect(JSON.stringify(warn.mock.calls)).not.toContain('/etc')
  },
)
