import { once } from 'node:events'
import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { connect } from 'node:net'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userBucket } from '#main/node'
import { forgetListeners, invokeFromPage } from '#main/shell/testing'
import {
  address,
  api,
  ask,
  buildApi,
  encryption,
  endApi,
  folder,
  key,
  onMove,
  prepareApi,
  switchApi,
} from './testing.ts'

beforeEach(prepareApi)
afterEach(endApi)

const settingsFile = () => join(folder, `automate-http-server-${userBucket('ada')}.json`)
const storedSettings = () => JSON.parse(readFileSync(settingsFile(), 'utf8'))

test.each<[string, string, Record<string, string> | null]>([
  ['GET', '/health', null],
  ['OPTIONS', '/v1/runs', { origin: 'https://page.example', 'access-control-request-method': 'POST' }],
  ['GET', '/nowhere', { authorization: 'Bearer' }],
  ['GET', '/nowhere', { authorization: 'Bearer ' }],
  ['POST', '/v1/runs', { authorization: `Bearer ${'x'.repeat(43)}` }],
])('without the key %s %s learns nothing', async (method, path, headers) => {
  const response = await fetch(`${address}${path}`, { method, ...(headers && { headers }) })
  expect([response.status, await response.json()]).toEqual([
    401,
    { error: { message: 'Unauthorized', type: 'authentication_error' } },
  ])
  expect([...response.headers.keys()].filter((name) => name.startsWith('access-control'))).toEqual([])
})

test('with the key it tells how it is, and what it does not know', async () => {
  expect(await (await ask('GET', '/health')).json()).toMatchObject({
    status: 'ok',
    workflowStatus: 'terminated',
    busy: false,
    awaitingToolResults: false,
  })
  const answers = await Promise.all([
    ask('GET', '/v1/runs'),
    ask('GET', '/health/'),
    ask('POST', '/v1/runs', '{'),
    ask('POST', '/v1/runs', `"${'x'.repeat(1024 * 1024)}"`),
    ask('POST', '/v1/runs', `"${'x'.repeat(1024 * 1024 - 2)}"`),
  ])
  expect(answers.map(({ status }) => status)).toEqual([404, 404, 400, 413, 400])
  expect(await answers[3]?.json()).toMatchObject({ error: { message: 'Request body exceeds 1 MiB' } })
})

test('the key lies on disk only encrypted, and a new one locks out whoever has the old one', async () => {
  expect(readFileSync(settingsFile(), 'utf8')).not.toContain(key)
  const listening = await ask('GET', '/v1/speech/stream')
  const { token, running } = await invokeFromPage('automation-api-regenerate-key', [])
  await expect(listening.text(), 'whoever listens with the old key').rejects.toThrow()
  expect([running, token.length, token === key]).toEqual([true, 43, false])
  expect((await ask('GET', '/health')).status).toBe(401)
  const headers = { authorization: `Bearer ${token}` }
  expect((await ask('GET', '/health', undefined, { headers })).status).toBe(200)
})

test('a server that was left on goes on after a restart, and one that never was leaves no trace', async () => {
  const { token } = await api.server.getState()
  const port = Number(new URL(address).port)
  await switchApi(false)
  await expect(ask('GET', '/health')).rejects.toThrow()
  const again = buildApi()
  await again.server.setLaunchPort(port)
  await again.setUser('ada')
  expect((await again.server.getState()).running).toBe(false)
  writeFileSync(settingsFile(), JSON.stringify({ ...storedSettings(), enabled: true }))
  const later = buildApi()
  await later.server.setLaunchPort(port)
  await later.setUser('ada')
  expect(await later.server.getState()).toMatchObject({ running: true, token, port })
  // The windows ask this one from now on, also when the test ends.
  forgetListeners()
  later.server.initializeListeners()
})

test('what one person has switched on is off for the next, and on again when they are back', async () => {
  await api.setUser('ben')
  await expect(ask('GET', '/health')).rejects.toThrow()
  const { enabled, token } = await api.server.getState()
  expect([enabled, token === key]).toEqual([false, false])
  await switchApi(true)
  expect((await ask('GET', '/health')).status).toBe(401)
  await switchApi(false)
  await api.setUser('ada')
  expect((await ask('GET', '/health')).status).toBe(200)
})

test('a switch that was once everybody’s belongs to whoever is signed in first', async () => {
  await api.setUser(null)
  renameSync(settingsFile(), join(folder, 'automate-http-server.json'))
  const isOn = async (user: string) => {
    await api.setUser(user)
    const { enabled, running } = await api.server.getState()
    return enabled && running
  }
  expect([await isOn('ada'), await isOn('ben')]).toEqual([true, false])
})

test('a taken port gives way to the next, with a key that nobody has heard at the former one', async () => {
  const port = Number(new URL(address).port)
  await switchApi(false)
  // While it was off, any program of this computer may have taken the port.
  const again = await switchApi(true)
  expect(again.token === key, 'the same key at the same port').toBe(again.port === port)
  await api.setUser(null)
  onMove.mockClear()
  const other = createServer().listen(port, '127.0.0.1')
  await once(other, 'listening').catch(() => 'It is taken already')
  const later = buildApi()
  await later.server.setLaunchPort(port)
  await later.setUser('ada')
  const moved = await later.server.getState()
  expect(moved).toMatchObject({ running: true, preferredPort: port })
  expect(onMove.mock.calls).toEqual([[moved.port]])
  const statusWith = async (token: string) =>
    (await fetch(`${moved.endpoint}/health`, { headers: { authorization: `Bearer ${token}` } })).status
  expect([await statusWith(key), await statusWith(moved.token)]).toEqual([401, 200])
  await later.setUser(null)
  other.close()
})

test('whoever opens connections without the key neither fills the server nor locks out a program', async () => {
  const { hostname, port } = new URL(address)
  const strangers = Array.from({ length: 200 }, () => connect(Number(port), hostname))
  let closed = 0
  for (const stranger of strangers)
    stranger
      .on('error', () => undefined)
      .on('close', () => closed++)
      .write('GET /health HTTP/1.1\r\nx: ')
  await vi.waitUntil(() => closed >= 200 - 64)
  expect((await ask('GET', '/health')).status).toBe(200)
  for (const stranger of strangers) stranger.destroy()
})

test.each([
  [{ schemaVersion: 2 }, 'The saved Automate HTTP server settings are invalid'],
  [{ encryptedToken: '' }, 'The saved Automate HTTP server settings are invalid'],
  [
    { encryptedToken: Buffer.from('os:short').toString('base64') },
    'The saved Automate HTTP server key is invalid',
  ],
])('settings with %o are refused until there is a new key', async (change, error) => {
  writeFileSync(settingsFile(), JSON.stringify({ ...storedSettings(), ...change }))
  const { server } = buildApi()
  await server.setUser('ada').catch(() => undefined)
  await expect(server.reconcile()).rejects.toThrow(error)
  expect(await server.getState()).toMatchObject({
    enabled: false,
    running: false,
    error: expect.stringContaining(`“${error}”`),
    token: '',
  })
})

test('without a safe place for the key nothing is switched on', async () => {
  encryption.isAvailable = false
  const { server } = buildApi()
  await expect(server.reconcile()).rejects.toThrow('secure operating-system storage is unavailable')
  expect(await server.getState()).toMatchObject({ secureStorageAvailable: false, running: false })
  encryption.isAvailable = true
})
