import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { freePort } from '#main/mcp-client/testing'
import { FakeEncryption } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { BrowserAnswers, ConnectorLibraries, ConnectorSecrets, McpService } from '../index.ts'
import { tokenEntry } from '../tokens.ts'

const example = join(
  import.meta.dirname,
  '../../../../node_modules/@modelcontextprotocol/sdk/dist/esm/examples/server/simpleStreamableHttp.js',
)
const appCallback = 'https://cloud.example/app/open'

let folder: string
let answers: BrowserAnswers
let service: McpService
/** What the person does with a page of their browser. */
let browse: (address: string) => unknown
const servers: ChildProcess[] = []

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-sign-in-'))
  for (const method of ['warn', 'info'] as const) vi.spyOn(console, method).mockReturnValue()
  answers = new BrowserAnswers()
  const secrets = new ConnectorSecrets({ baseDir: folder, encryption: new FakeEncryption() })
  service = new McpService(new ConnectorLibraries(folder, secrets), {
    answers,
    openInBrowser: async (address) => void browse(address),
    appCallback,
  })
  await service.setUser('ada')
})
afterEach(async () => {
  for (const server of servers.splice(0)) server.kill('SIGKILL')
  vi.restoreAllMocks()
  await removeFolder(folder)
})

/** A server that lets nobody in without a token that was made for it. */
const startStrictServer = async (): Promise<string> => {
  const [port, authPort] = [await freePort(), await freePort()]
  const server = spawn(process.execPath, [example, '--oauth', '--oauth-strict'], {
    env: { PATH: process.env.PATH, MCP_PORT: String(port), MCP_AUTH_PORT: String(authPort) },
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  servers.push(server)
  await new Promise<void>((resolve) => {
    server.stdout.on('data', (line) => {
      if (String(line).includes(`listening on port ${port}`)) resolve()
    })
  })
  return `http://localhost:${port}/mcp`
}
const connect = async (url: string, more = {}) =>
  service.library.create({
    name: 'strict',
    description: 'Strict',
    transport: 'http',
    url,
    authType: 'oauth',
    ...more,
  })
/** The page signs in by itself, and sends the browser back. */
const wayBack = async (address: string) =>
  (await fetch(address, { redirect: 'manual' })).headers.get('location') ?? ''

test('people sign in to a strict server by an address of this computer', async () => {
  const port = await freePort()
  const { id } = await connect(await startStrictServer(), {
    oauthRedirectType: 'localhost',
    oauthLocalhostPort: port,
  })
  expect(await service.testConnection(id)).toMatchObject({ status: 'error' })
  let page: Response | undefined
  browse = async (address) => {
    expect((await fetch(`http://localhost:${port}/mcp/callback?state=foreign&code=1`)).status).toBe(404)
    page = await fetch(await wayBack(address))
  }
  expect(await service.signIn(id)).toMatchObject({ oauthConnected: true })
  expect(await page?.text()).toContain('Authorization complete')
  expect(await service.testConnection(id)).toMatchObject({ status: 'ok' })
  await expect(fetch(`http://localhost:${port}/`)).rejects.toThrow()
  expect(await service.signOut(id)).toMatchObject({ oauthConnected: false })
})

test('a second attempt takes the place of the first, and a link brings the answer', async () => {
  const { id } = await connect(await startStrictServer())
  const opened = new Promise<string>((resolve) => {
    browse = resolve
  })
  const first = service.signIn(id)
  const refused = expect(first).rejects.toThrow('superseded by a newer attempt')
  const old = await wayBack(await opened)
  const links: string[] = []
  browse = async (address) => {
    const link = (await wayBack(address)).replace(appCallback, 'norvanta://app/open')
    links.push(link)
    expect([old, 'norvanta://home', 'nonsense'].map((one) => answers.resolveOauthDeepLink(one))).toEqual([
      false,
      false,
      false,
    ])
    expect(answers.resolveOauthDeepLink(link)).toBe(true)
  }
  expect(await service.signIn(id)).toMatchObject({ oauthConnected: true })
  await refused
  expect(answers.resolveOauthDeepLink(links[0] ?? '')).toBe(false)
})

test('a sign-in that the person gives up ends at once, and another one can begin', async () => {
  const port = await freePort()
  const { id } = await connect(await startStrictServer(), {
    oauthRedirectType: 'localhost',
    oauthLocalhostPort: port,
  })
  service.cancelSignIn(id)
  const opened = new Promise<string>((resolve) => {
    browse = resolve
  })
  const ended = expect(service.signIn(id)).rejects.toThrow('cancelled')
  const back = await wayBack(await opened)
  const busy = async () => (await service.list()).map((server) => server.busy)
  expect(await busy()).toEqual(['signIn'])
  service.cancelSignIn(id)
  await ended
  expect(await busy()).toEqual([undefined])
  await expect(fetch(back)).rejects.toThrow()
  browse = async (address) => fetch(await wayBack(address))
  expect(await service.signIn(id)).toMatchObject({ oauthConnected: true })
})

test('whoever leaves while the browser waits leaves nothing behind, and neither does a refusal', async () => {
  const url = await startStrictServer()
  const port = await freePort()
  const { id } = await connect(url, { oauthRedirectType: 'localhost', oauthLocalhostPort: port })
  browse = (address) => {
    const state = new URL(address).searchParams.get('state')
    void fetch(`http://localhost:${port}/mcp/callback?state=${state}&error=access_denied`)
  }
  await expect(service.signIn(id)).rejects.toThrow('Authorization was denied: access_denied')
  const opened = new Promise<string>((resolve) => {
    browse = resolve
  })
  const signingIn = service.signIn(id)
  const ended = expect(signingIn).rejects.toThrow('Somebody else has signed in')
  const back = await wayBack(await opened)
  await service.setUser('bob')
  await ended
  await expect(fetch(back)).rejects.toThrow()
  await connect(url)
  expect(await service.library.list()).toMatchObject([{ oauthConnected: false }])
  await service.setUser('ada')
  expect(await service.library.list()).toMatchObject([{ oauthConnected: false }])
})

test('a sign-in lands with the server that asked for it, or nowhere', async () => {
  const url = await startStrictServer()
  const { id } = await connect(url)
  const change = (address: string) => service.library.update({ id, url: address })
  browse = async (address) => answers.resolveOauthDeepLink(await wayBack(address))
  await service.signIn(id)
  expect(await change(`${url}?team=1`)).toMatchObject({ oauthConnected: true })
  expect(await change('https://other.example/mcp')).toMatchObject({ oauthConnected: false })
  expect(await service.resolveConfig(id)).toBeNull()
  await change(url)
  browse = async (address) => {
    const back = await wayBack(address)
    await change('https://other.example/mcp')
    answers.resolveOauthDeepLink(back)
  }
  await expect(service.signIn(id)).rejects.toThrow('changed meanwhile')
  expect(await service.library.list()).toMatchObject([{ oauthConnected: false }])
})

/** Adds a connector whose token ends, at a place that renews it: each time it gives the next one. */
const connectWithOldToken = async (beforeRenewal = async () => {}) => {
  let renewals = 0
  const place = createServer(async (_request, response) => {
    await beforeRenewal()
    const tokens = { access_token: `token-${++renewals}`, token_type: 'bearer', expires_in: 3600 }
    response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(tokens))
  }).listen(0, '127.0.0.1')
  await once(place, 'listening')
  const authorizationServerUrl = `http://127.0.0.1:${(place.address() as { port: number }).port}`
  const { id } = await connect('http://localhost:1/mcp')
  const old = { access_token: 'token-0', token_type: 'bearer', refresh_token: 'more', expires_in: 59 }
  const source = { authorizationServerUrl, client: { client_id: 'norvanta' } }
  await service.library.changeSecrets(id, (entries) => ({ ...entries, ...tokenEntry(old, source) }))
  return { id, place }
}

test('a token that ends is renewed once for all who need it, and a new refusal brings another one', async () => {
  const { id, place } = await connectWithOldToken()
  const tokens = await Promise.all([service.getToken(id), service.getToken(id), service.getToken(id)])
  expect(tokens).toEqual(['token-1', 'token-1', 'token-1'])
  expect(await service.getToken(id)).toBe('token-1')
  expect(await service.getToken(id, 'token-0')).toBe('token-1')
  expect(await service.getToken(id, 'token-1')).toBe('token-2')
  place.close()
  // Without an answer the old one is tried.
  expect(await service.getToken(id, 'token-2')).toBe('token-2')
})

test('a token that is renewed while its owner leaves is there when they come back', async () => {
  const { id, place } = await connectWithOldToken(() => service.setUser('bob'))
  await service.getToken(id)
  expect(await service.getToken(id)).toBeNull()
  await service.setUser('ada')
  expect(await service.getToken(id)).toBe('token-1')
  place.close()
})
