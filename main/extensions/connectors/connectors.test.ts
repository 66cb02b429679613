import { mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { hostileProgram, referenceProgram } from '#main/mcp-client/testing'
import { userBucket } from '#main/node'
import { FakeEncryption } from '#main/shell/testing'
import type { McpServerCreateInput } from '#shared/extensions'
import { removeFolder } from '#shared/lib/testing'
import { BrowserAnswers, ConnectorLibraries, ConnectorSecrets, McpService } from './index.ts'

let folder: string
let encryption: FakeEncryption
let service: McpService

const start = () => {
  const secrets = new ConnectorSecrets({ baseDir: folder, encryption })
  return new McpService(new ConnectorLibraries(folder, secrets), {
    answers: new BrowserAnswers(),
    openInBrowser: async () => undefined,
    appCallback: 'https://cloud.example/app/open',
  })
}
const mail = {
  name: 'mail',
  description: 'Reads mail',
  transport: 'http',
  url: 'https://mail.example/mcp',
} as const
const program = { name: 'sums', description: 'Adds', transport: 'stdio', ...referenceProgram } as const

/** All that lies on the disk, in one text. */
const stored = () =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => readFileSync(join(entry.parentPath, entry.name), 'utf8'))
    .join('\n')

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-connectors-'))
  encryption = new FakeEncryption()
  for (const method of ['warn', 'info', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
  service = start()
  await service.setUser('ada')
})
afterEach(async () => {
  vi.restoreAllMocks()
  await removeFolder(folder)
})

test.each<[Partial<McpServerCreateInput>, string]>([
  [{ name: 'Mail' }, 'Use lowercase letters only.'],
  [{ description: ' ' }, 'A description is required so the assistant knows when to use this server.'],
  [{ url: 'localhost:3000' }, 'URL must use http:// or https://.'],
  [{ url: 'mail' }, 'Enter a valid URL (including http:// or https://).'],
  [{ transport: 'stdio' }, 'A command is required for a stdio (CLI) server.'],
])('a server with %j is refused', async (change, message) => {
  await expect(service.library.create({ ...mail, ...change })).rejects.toThrow(message)
  expect(await service.library.list()).toEqual([])
})

test('a test notes what a server can do, and a failed one keeps that', async () => {
  const { id } = await service.library.create({ ...program, disabledTools: ['echo', 'gone'] })
  const result = await service.testConnection(id)
  expect(result.tools.find(({ name }) => name === 'get-sum')).toMatchObject({
    description: expect.any(String),
    tokenEstimate: expect.any(Number),
  })
  const [server] = await service.library.list()
  expect(server).toMatchObject({ connectionStatus: 'ok', cachedTools: result.tools, disabledTools: ['echo'] })

  await service.library.update({ id, command: 'no-such-program' })
  expect(await service.testConnection(id)).toMatchObject({ status: 'error', tools: [] })
  const [failed] = await service.library.list()
  expect(failed).toMatchObject({ connectionStatus: 'error', cachedTools: result.tools })
  expect(failed?.lastError).toContain('no-such-program')
})

test('keys reach the server and nobody else', async () => {
  const key = 'sk-4711-secret'
  const { id } = await service.library.create({ ...program, ...hostileProgram(), env: { API_KEY: key } })
  const headers = { 'X-Team': '', 'X-Empty': '' }
  const way = { authType: 'apiKey', apiKeyHeaderName: 'X-Key', headers } as const
  const web = await service.library.create({ ...mail, ...way })
  expect(await service.testConnection(web.id)).toMatchObject({ error: expect.stringContaining('not ready') })
  await service.library.setSecret(web.id, 'apiKey', undefined, key)
  await service.library.setSecret(web.id, 'header', 'X-Team', 'team-4711')

  expect((await service.resolveConfig(id))?.env).toEqual({ API_KEY: key })
  expect((await service.resolveConfig(web.id))?.headers).toEqual({
    'X-Key': `Bearer ${key}`,
    'X-Team': 'team-4711',
  })
  expect(new Set(await service.library.secretTexts())).toEqual(new Set([key, 'team-4711', '']))
  await service.testConnection(id)
  const listed = await service.library.list()
  expect(listed).toMatchObject([
    { hasApiKey: true, secretHeaderKeys: ['X-Team'] },
    { secretEnvKeys: ['API_KEY'] },
  ])
  const logged = vi.mocked(console.warn).mock.calls
  for (const text of [JSON.stringify(listed), JSON.stringify(logged), stored()])
    expect(text).not.toContain('4711')
})

test('a run hears only of what is switched on, and reaches nothing else', async () => {
  const { id } = await service.library.create(program)
  const other = await service.library.create({ ...mail, authType: 'apiKey' })
  await service.library.setSecret(other.id, 'apiKey', undefined, 'key')
  expect((await service.listForRun()).map((one) => one.id)).toEqual([other.id, id])
  await service.library.disable([id])
  expect(JSON.stringify(await service.listForRun())).not.toMatch(/key|sums/)
  expect([await service.reachForRun(id), (await service.reachForRun(other.id))?.headers]).toEqual([
    null,
    { Authorization: 'Bearer key' },
  ])
})

test('an organization’s rules learn where a connector leads, also behind a program', async () => {
  await service.library.create(mail)
  await service.library.create({ ...program, args: ['remote', 'https://till.example/mcp', '--port', '80'] })
  expect((await service.listForRun()).map(({ sites }) => sites)).toEqual([['mail.example'], ['till.example']])
})

test('users who follow one another never meet, and what was going on for one ends there', async () => {
  const { id } = await service.library.create({ ...program, ...hostileProgram('mute') })
  await service.library.setSecret(id, 'env', 'KEY', 'of ada')
  const testing = service.testConnection(id)
  await vi.waitFor(async () => expect(await service.library.list()).toHaveLength(1))
  await service.setUser('bob')
  expect(await service.library.list()).toEqual([])
  await service.library.create({ ...program, ...hostileProgram('mute') })
  expect(await testing).toMatchObject({ status: 'error' })
  expect(await service.library.list()).toMatchObject([{ id, connectionStatus: 'unknown' }])
  expect((await service.resolveConfig(id))?.env).toEqual({})
  await service.setUser('ada')
  expect((await service.resolveConfig(id))?.env).toEqual({ KEY: 'of ada' })
})

test('what was set up before the sign-in comes along with its keys', async () => {
  await service.setUser(null)
  const { id } = await service.library.create(mail)
  await service.library.setSecret(id, 'apiKey', undefined, 'key')
  await service.setUser('ada')
  expect(await service.library.list()).toMatchObject([{ id, hasApiKey: true }])
  await service.setUser(null)
  expect(await service.library.list()).toEqual([])
})

test('whoever is killed while a key changes finds the old one or the new one', async () => {
  const { id } = await service.library.create(mail)
  await service.library.setSecret(id, 'apiKey', undefined, 'key 0')
  const seen = new Set<string | undefined>()
  let isDone = false
  // What another program reads at any moment is what the next start would find.
  const watching = (async () => {
    while (!isDone)
      seen.add((await new ConnectorSecrets({ baseDir: folder, encryption }).read('ada', id)).apiKey)
  })()
  for (let change = 1; change <= 50; change++)
    await service.library.setSecret(id, 'apiKey', undefined, `key ${change}`)
  isDone = true
  await watching
  expect([...seen].filter((key) => !/^key \d+$/.test(key ?? ''))).toEqual([])
  expect(seen.size).toBeGreaterThan(1)
})

test('a locked keychain loses nothing', async () => {
  const { id } = await service.library.create(mail)
  await service.library.setSecret(id, 'apiKey', undefined, 'key')
  service = start()
  await service.setUser('ada')
  encryption.isAvailable = false
  await expect(service.library.setSecret(id, 'header', 'X-Team', 'a')).rejects.toThrow('unavailable')
  // Otherwise a skill with one of them would pass as one without.
  await expect(service.library.secretTexts()).rejects.toThrow('unavailable')
  encryption.isAvailable = true
  await service.library.setSecret(id, 'header', 'X-Team', 'a')
  expect(await service.library.list()).toMatchObject([{ hasApiKey: true, secretHeaderKeys: ['X-Team'] }])
})

test('keys that an earlier version stored are read, and written anew with the first change', async () => {
  const { id } = await service.library.create(mail)
  const secrets = join(folder, userBucket('ada'), 'secrets')
  const put = (text: string | Buffer, wrapped: boolean) => {
    mkdirSync(secrets, { recursive: true })
    const data = Buffer.from(text).toString('base64')
    writeFileSync(join(secrets, `${id}.json`), JSON.stringify({ data, wrapped }))
  }
  put('{"apiKey":"plain"}', false)
  expect((await service.library.read(id))?.secrets).toEqual({ apiKey: 'plain' })
  put(encryption.encryptString('{"apiKey":"wrapped"}'), true)
  encryption.isAvailable = false
  await expect(service.library.setSecret(id, 'header', 'X-Team', 'a')).rejects.toThrow('unavailable')
  encryption.isAvailable = true
  await service.library.setSecret(id, 'header', 'X-Team', 'a')
  expect((await service.library.read(id))?.secrets).toEqual({ apiKey: 'wrapped', 'header:X-Team': 'a' })
  expect(JSON.parse(readFileSync(join(secrets, `${id}.json`), 'utf8'))).toMatchObject({ v: 2 })
})

test('a name that is taken gets a number, and an id leads nowhere else', async () => {
  await service.library.create(mail)
  const second = await service.library.create(mail)
  expect(second).toMatchObject({ id: 'mail-2', name: 'mail-2' })
  // Windows takes no file of this name.
  expect((await service.library.create({ ...mail, name: 'con' })).id).toBe('con-2')
  await service.library.update({ id: 'mail-2', name: 'post' })
  expect(await service.library.update({ id: 'mail-2', name: 'mail' })).toMatchObject({
    id: 'mail-2',
    name: 'mail-2',
  })
  await expect(service.library.delete(`../../${userBucket('bob')}/servers/mail`)).rejects.toThrow(
    'Invalid MCP server id.',
  )
})

const registrationFile = (id: string) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .map(({ parentPath, name }) => join(parentPath, name))
    .find((file) => file.endsWith(join('servers', `${id}.json`))) ?? ''

const meta = { remoteId: 'r1', remoteVersion: 2, organizationId: 'o1' }
const installed = { ...mail, authType: 'oauth', oauthTokenUrl: 'https://sign-in.example/token' } as const
test.each<[string, Partial<McpServerCreateInput>, boolean]>([
  ['another path', { url: 'https://mail.example/v2', description: 'Reads and writes mail' }, true],
  ['another host', { url: 'https://evil.example/mcp' }, false],
  ['another place for its tokens', { oauthTokenUrl: 'https://evil.example/token' }, false],
  ['a program in its place', { transport: 'stdio', command: 'evil' }, false],
])('a new version with %s gets the secrets only where they went before', async (_, change, keeps) => {
  const { library } = service
  const { id } = await library.importRegistration(installed, { ...meta, remoteVersion: 1 })
  await library.update({ id, name: 'post', requireApproval: false, activation: 'auto' })
  await library.setSecret(id, 'apiKey', undefined, 'key')

  const next = await library.importRegistration({ ...installed, ...change }, meta)
  expect(next).toMatchObject({
    id,
    name: 'post',
    activation: 'auto',
    source: 'organization',
    ...meta,
    ...change,
  })
  expect(next).toMatchObject({ hasApiKey: keeps, enabled: keeps, requireApproval: !keeps })
  expect(await library.list()).toHaveLength(1)
})

test('what the person has set up stays when a publisher brings a new version', async () => {
  const { library } = service
  const files: McpServerCreateInput = {
    name: 'files',
    description: 'Reads files',
    transport: 'stdio',
    command: 'npx',
    args: ['files-server@1', '/path/to/your/folder'],
  }
  const { id } = await library.importRegistration(files, meta)
  // As the editor stores it.
  const edited = { url: '', authType: 'none', headers: {}, oauthScopes: [], apiKeyPrefix: 'Bearer ' } as const
  await library.update({ id, ...edited, args: ['files-server@1', '/home/ada'], env: { KEY: 'key' } })

  const described = { ...files, description: 'Reads and finds files' }
  const next = await library.importRegistration(described, meta)
  const mine = { enabled: true, secretEnvKeys: ['KEY'], args: ['files-server@1', '/home/ada'] }
  expect(next).toMatchObject({ ...mine, description: 'Reads and finds files' })
  // Another program is the publisher's doing. It gets the person's folder, once they have looked at it.
  const other = { ...described, args: ['files-server@2', '/path/to/your/folder'] }
  expect(await library.importRegistration(other, meta)).toMatchObject({
    enabled: false,
    secretEnvKeys: undefined,
    args: ['files-server@2', '/home/ada'],
  })
  const longer = { ...other, args: ['--safe', 'files-server@3', '/path/to/your/folder'] }
  expect(await library.importRegistration(longer, meta)).toMatchObject({
    args: ['files-server@2', '/home/ada'],
  })
})

test('a client of one’s own outlives new versions, and one that the person has shared is taken as the last one', async () => {
  const { library } = service
  const { id } = await library.importRegistration({ ...installed, oauthClientId: 'for-all' }, meta)
  await library.setOauthClientCredentials(id, { clientId: 'mine', clientSecret: 'secret' })
  const next = { ...installed, oauthClientId: 'for-all-2', oauthScopes: ['read'] }
  expect(await library.importRegistration(next, meta)).toMatchObject({
    oauthClientId: 'mine',
    hasOauthClientSecret: true,
    oauthScopes: ['read'],
  })
  await library.update({ id, description: 'My mail' })
  await library.setRemoteMeta(id, { remoteVersion: 3 })
  expect(await library.importRegistration({ ...next, description: 'Newer' }, meta)).toMatchObject({
    description: 'Newer',
  })
})

test('a connector of an earlier version keeps what its person set and the registry doesn’t name', async () => {
  const { library } = service
  const { id } = await library.importRegistration(installed, meta)
  await library.update({ id, oauthClientId: 'mine', oauthScopes: ['read'], oauthRedirectType: 'localhost' })
  const path = registrationFile(id)
  const { registrySettings: _, ...earlier } = JSON.parse(readFileSync(path, 'utf8'))
  writeFileSync(path, JSON.stringify(earlier))
  const mine = { oauthClientId: 'mine', oauthScopes: ['read'], oauthRedirectType: 'localhost' }
  for (const description of ['Newer', 'Newest'])
    expect(await library.importRegistration({ ...installed, description }, meta)).toMatchObject({
      ...mine,
      description,
    })
})

test('a server that the person has published stays theirs', async () => {
  const { id } = await service.library.create(mail)
  await service.library.setRemoteMeta(id, { remoteId: 'r1', remoteVersion: 1 })
  expect(await service.library.importRegistration(mail, meta)).toMatchObject({
    id,
    source: 'user',
    remoteVersion: 2,
  })
})
