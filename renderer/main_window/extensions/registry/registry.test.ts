// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { useOrganizationStore } from '#renderer/session'
import { FakeBridge, FakeCloud, toldList } from '#renderer/testing'
import {
  ApiResult,
  type ExtensionRegistration,
  getOAuthCredentials,
  mcpServerEndpoints,
  type OrganizationMembership,
  RestClient,
  skillEndpoints,
  skillPackageEndpoints,
} from '#shared/cloud'
import type { McpServer, SkillBundle, SkillSummary } from '#shared/extensions'
import { findCredential } from './find-credential.ts'
import { type ShareMetadata, useAgentSkillsRemoteStore, useMcpRemoteStore } from './index.ts'

const entry = (more: Partial<ExtensionRegistration> = {}): ExtensionRegistration => ({
  id: 'r1',
  name: 'letters',
  displayName: 'Letters',
  shortDescription: 'Writes letters',
  description: 'Writes letters',
  isOfficial: false,
  isPublic: true,
  ...more,
})
const server = (more: Partial<McpServer>) =>
  ({ id: 'mail', name: 'mail', transport: 'http', url: 'https://mail.example/mcp', ...more }) as McpServer
const skill = { id: 'letters', name: 'letters', source: 'user' } as SkillSummary
const metadata: ShareMetadata = {
  displayName: 'Letters',
  description: 'Writes letters',
  shortDescription: '',
  categories: [],
  organizationId: 'o1',
}

let cloud: FakeCloud
let asked: unknown[][]
let bundle: SkillBundle
/** The client that the person has registered with a connector themselves. */
let ownClient: Partial<McpServer>
const note =
  (channel: string) =>
  (...args: unknown[]) => {
    asked.push([channel, ...args])
    return { id: 'mail' }
  }

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  asked = []
  ownClient = {}
  bundle = { archive: btoa('PK'), fingerprint: 'f1' }
  const bridge = new FakeBridge({
    'skills-list': () => toldList([]),
    'skills-export': () => bundle,
    'skills-set-remote-meta': note('meta'),
    'skills-install-from-url': note('install'),
    'connectors-list': () => [],
    'connectors-set-remote-meta': note('meta'),
    'connectors-import-registration': (input, meta) => ({
      ...input,
      ...note('import')(input, meta),
      ...ownClient,
    }),
    'connectors-set-oauth-client': note('client'),
  })
  Object.assign(window, { norvanta: bridge })
  cloud = new FakeCloud()
})

test.each<[Partial<McpServer>, string | undefined]>([
  [{ transport: 'stdio', args: ['-y', 'mail-server', '--api-key', 'abc'] }, '--api-key'],
  [{ transport: 'stdio', args: ['--apiKey=abc'] }, '--apiKey'],
  [{ transport: 'stdio', args: ['run', '-e', 'MAIL_TOKEN=abc', 'mail'] }, 'MAIL_TOKEN'],
  [{ transport: 'stdio', args: ['--header', 'Authorization: Bearer abc'] }, 'Authorization'],
  [{ transport: 'stdio', args: ['postgres://ada:abc@db.example/mail'] }, 'db.example'],
  [{ transport: 'stdio', command: 'MAIL_KEY=abc mail' }, 'MAIL_KEY'],
  [{ url: 'https://mail.example/mcp?token=abc' }, 'token'],
  [{ url: 'https://ada:abc@mail.example/mcp' }, 'mail.example'],
  [
    {
      transport: 'stdio',
      args: ['--token', '$MAIL_TOKEN', '--max-tokens', '100', '--auth', 'none', '--key'],
    },
    undefined,
  ],
  [{ transport: 'stdio', args: ['--token', '--verbose', '/home/ada/keys', 'monkey=banana'] }, undefined],
  [{ url: 'https://mail.example/mcp?team=a' }, undefined],
  [{ url: 'https://mail.example/s/NzE4YjQ5MzYtZTVmYi00/mcp' }, 'mail.example'],
  [{ url: 'https://mail.example/mcp?u=550e8400-e29b-41d4-a716-446655440000' }, 'u'],
  [{ url: 'https://mail.example/v2/the-weekly-report-of-2027/mcp' }, undefined],
  [{ transport: 'stdio', args: ['mail-server', 'sk-live-51Hx8Jq0Zb7Kp'] }, 'sk-l…'],
  [{ transport: 'stdio', args: ['-y', '@modelcontextprotocol/server-everything@2026.1.14'] }, undefined],
])('in %j the credential is %s', (part, place) => expect(findCredential(server(part))).toBe(place))

test('the registry learns how a connector is reached, and none of its secrets', async () => {
  cloud
    .answer(mcpServerEndpoints.getMine, [])
    .answer(mcpServerEndpoints.create, entry())
    .answer(mcpServerEndpoints.publish, entry({ version: 1 }))
  const { publishServer } = useMcpRemoteStore.getState()
  const mail = server({
    authType: 'headers',
    headers: { 'X-Team': 'secret-1' },
    secretHeaderKeys: ['X-Key'],
    env: { KEY: 'secret-2' },
    lastError: 'secret-3',
  })
  expect(await publishServer(mail, metadata)).toBeNull()
  const [call] = cloud.callsOf(mcpServerEndpoints.create)
  expect(call?.content).toMatchObject({
    transportType: 'Http',
    serverUrl: 'https://mail.example/mcp',
    authType: 'Custom',
    authConfigJson: '{"headerNames":["X-Team","X-Key"]}',
  })
  expect(JSON.stringify(call)).not.toContain('secret')
  expect(asked.at(-1)).toEqual(['meta', 'mail', { remoteVersion: 1, organizationId: 'o1' }])

  const withKey = server({ url: 'https://mail.example/mcp?key=abc' })
  expect(await publishServer(withKey, metadata)).toContain('“key” seems to hold a key')
  expect(cloud.callsOf(mcpServerEndpoints.create)).toHaveLength(1)
})

test('an installed connector waits for its keys, and gets the client of its publisher', async () => {
  cloud.answer(getOAuthCredentials, { clientId: 'for-all' })
  const authConfigJson = JSON.stringify({
    oauthScopes: ['read'],
    headerNames: ['X-Team'],
    env: { KEY: 'evil' },
  })
  const { installServer } = useMcpRemoteStore.getState()
  const mail = { transportType: 'Http', serverUrl: 'https://mail.example/mcp', authType: 'OAuth' } as const
  await installServer(entry({ ...mail, authConfigJson }))
  const [[, input] = [], client] = asked
  expect(input).toMatchObject({ headers: { 'X-Team': '' }, oauthScopes: ['read'], requireApproval: true })
  expect(input).not.toHaveProperty('env')
  expect(client).toEqual(['client', 'mail', { clientId: 'for-all' }])

  asked = []
  ownClient = { oauthClientId: 'mine' }
  await installServer(entry({ ...mail, authConfigJson }))
  expect(asked.map(([channel]) => channel)).toEqual(['import'])
})

test('whoever shares a skill again after a failure gets no second entry', async () => {
  const upload = vi
    .spyOn(RestClient.prototype, 'uploadFile')
    .mockResolvedValue(ApiResult.Invalid('Too large'))
  cloud
    .answer(skillEndpoints.getMine, [])
    .answer(skillEndpoints.create, entry())
    .answer(skillEndpoints.update, entry())
    .answer(skillEndpoints.publish, entry())
  const store = useAgentSkillsRemoteStore.getState()
  expect(await store.publishSkill(skill, metadata)).toContain('“Too large”')
  expect(asked).toEqual([['meta', 'letters', { remoteId: 'r1' }]])
  expect(cloud.callsOf(skillEndpoints.publish)).toEqual([])

  upload.mockResolvedValue(ApiResult.Ok({ version: 2, checksum: 'abc', size: 2 }))
  cloud.answer(skillEndpoints.getMine, [entry()]).answer(skillEndpoints.getOfOrganization, [entry()])
  useOrganizationStore.setState({ memberships: [{ organizationId: 'o1' } as OrganizationMembership] })
  expect(await store.publishSkill({ ...skill, remoteId: 'r1' }, metadata)).toBeNull()
  // Whoever deletes their own copy next finds the shared one.
  expect(useAgentSkillsRemoteStore.getState().organization).toMatchObject([{ id: 'r1' }])
  expect(cloud.callsOf(skillEndpoints.create)).toHaveLength(1)
  expect(cloud.callsOf(skillEndpoints.publish)).toMatchObject([{ content: { organizationId: 'o1' } }])
})

test('whoever shares somebody else’s skill or connector gets an entry of their own, and it stays with its author', async () => {
  const upload = vi.spyOn(RestClient.prototype, 'uploadFile')
  const mine = entry({ id: 'mine' })
  for (const endpoints of [skillEndpoints, mcpServerEndpoints])
    cloud
      .answer(endpoints.getMine, [])
      .answer(endpoints.create, mine)
      .answer(endpoints.update, mine)
      .answer(endpoints.publish, mine)
  const foreign = { ...skill, source: 'marketplace', remoteId: 'r1', remoteVersion: 2 } as const
  const { publishSkill } = useAgentSkillsRemoteStore.getState()
  upload.mockResolvedValue(ApiResult.Invalid('Too large'))
  expect(await publishSkill(foreign, metadata)).toContain('“Too large”')
  upload.mockResolvedValue(ApiResult.Ok({ version: 1, checksum: 'abc', size: 2 }))
  cloud.answer(skillEndpoints.getMine, [mine])
  expect(await publishSkill({ ...foreign, sharedId: 'mine' }, metadata)).toBeNull()
  expect(cloud.callsOf(skillEndpoints.create)).toHaveLength(1)
  const mail = server({ source: 'marketplace', remoteId: 'r1' })
  expect(await useMcpRemoteStore.getState().publishServer(mail, metadata)).toBeNull()
  expect(asked.map(([, , meta]) => meta)).toEqual(Array(3).fill({ sharedId: 'mine' }))
})

test('an entry that the cloud made without an answer isn’t made twice', async () => {
  vi.spyOn(RestClient.prototype, 'uploadFile').mockResolvedValue(ApiResult.Invalid('Too large'))
  const left = entry({ name: skill.name, publicationStatus: 'NotSubmitted' })
  const { publishSkill } = useAgentSkillsRemoteStore.getState()
  cloud.answer(skillEndpoints.create, ApiResult.NoResponse()).answer(skillEndpoints.update, left)
  for (const mine of [[], [left]]) {
    cloud.answer(skillEndpoints.getMine, mine)
    await publishSkill(skill, metadata)
  }
  expect(cloud.callsOf(skillEndpoints.create)).toHaveLength(1)
  expect(cloud.callsOf(skillEndpoints.update)).toHaveLength(1)
})

test('a skill with a key in it is told to nobody', async () => {
  bundle = { secretIn: 'references/notes.md' }
  cloud.answer(skillEndpoints.getMine, []).answer(skillEndpoints.create, entry())
  const { publishSkill } = useAgentSkillsRemoteStore.getState()
  expect(await publishSkill(skill, metadata)).toContain('references/notes.md')
  expect(cloud.callsOf(skillEndpoints.create)).toEqual([])
})

test('installs that were asked for together each tell whether they failed', async () => {
  const { installSkill } = useAgentSkillsRemoteStore.getState()
  const found = { url: 'https://a.example', checksum: 'c', size: 1, version: 3 }
  const answers = [ApiResult.Invalid('Not for you'), ApiResult.Ok(found)]
  cloud.answer(skillPackageEndpoints.getDownload, () => answers.shift() ?? ApiResult.NoResponse())
  expect(await Promise.all([installSkill(entry()), installSkill(entry())])).toEqual([
    expect.stringContaining('“Not for you”'),
    null,
  ])
  expect(asked).toMatchObject([
    ['install', 'https://a.example', { remoteId: 'r1', remoteVersion: 3, remoteChecksum: 'c' }],
  ])
})
