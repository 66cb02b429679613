import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { type IncomingMessage, request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AccountClient, RestClient, type TokenResponse } from '#shared/cloud'
import { localClient } from '#shared/config'
import { removeFolder } from '#shared/lib/testing'
import { startControls } from './controls.ts'
import { type Cloud, startCloud } from './index.ts'

const MINUTE = 60_000
const redirectUri = 'norvanta://authcallback'
/** What this browser keeps for pages of the cloud alone. */
const browser = 'secret of the browser'
const ada = { email: 'ada@example.com', password: 'correct horse' }

let dataFolder: string
let cloud: Cloud
let now: number

const start = async () => {
  cloud = await startCloud({ port: 0, dataFolder, clock: () => now })
}

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), 'cloud-'))
  now = Date.parse('2026-01-05T10:00:00Z')
  await start()
})

afterEach(async () => {
  await cloud.close()
  removeFolder(dataFolder)
})

/** As the application writes its links: nothing in them is encoded. */
const linkTo = (page: string, more = '', to = redirectUri, clientId: string = localClient.clientId) =>
  `${cloud.url}${page}?client_id=${clientId}&redirect_uri=${to}${more}`

const submit = (address: string, fields: Record<string, string>, headers: Record<string, string> = {}) =>
  fetch(address, {
    method: 'POST',
    body: new URLSearchParams(fields),
    headers: { Origin: cloud.url, ...headers },
    redirect: 'manual',
  })

const codeOf = (response: Response): string => {
  const address = new URL(response.headers.get('location') ?? 'none:')
  expect(address.href.split('?')[0]).toBe(redirectUri)
  return address.searchParams.get('code') ?? ''
}

const cookieOf = (response: Response) => response.headers.get('set-cookie')?.split(';')[0] ?? ''

const client = () => new AccountClient(new RestClient({ baseUrl: cloud.url, isOnline: () => true }))
const exchange = (code: string, to = redirectUri, id: string = localClient.clientId) =>
  client().getToken(id, code, to)
const renew = (token: string | undefined, secret: string = localClient.clientSecret) =>
  client().refreshToken(localClient.clientId, secret, token ?? '')

const signUp = async (): Promise<TokenResponse> => {
  const { data } = await exchange(codeOf(await submit(linkTo('/signup/v2', '&culture=en'), ada)))
  if (!data) throw new Error('No tokens came')
  return data
}

test('somebody makes an account, signs in again after a restart and stays the same person', async () => {
  const { access_token, access_token_expiration } = await signUp()
  const userOf = (token: string) => JSON.parse(atob(token.split('.')[1] ?? '')).sub
  expect(userOf(access_token)).toMatch(/^[\w-]{36}$/)
  expect(new Date(access_token_expiration).getTime()).toBe(now + 30 * MINUTE)

  await cloud.close()
  await start()
  const response = await submit(linkTo('/signin', '&state=a%26b'), { ...ada, email: ' Ada@Example.com ' })
  expect(new URL(response.headers.get('location') ?? '').searchParams.get('state')).toBe('a&b')
  const { data } = await exchange(codeOf(response))
  expect(userOf(data?.access_token ?? '')).toBe(userOf(access_token))
})

test('a code works once, for a moment, and only for whom it was made', async () => {
  const made = await submit(linkTo('/signup/v2'), ada)
  expect(made.status).toBe(302)
  const signedIn = await submit(linkTo('/signin'), { ...ada, remember: 'on', browser })
  const Cookie = cookieOf(signedIn)
  const newCode = async () =>
    codeOf(await submit(linkTo('/signin'), { account: 'remembered', browser }, { Cookie }))
  const code = await newCode()
  expect(await exchange(code)).toMatchObject({ resultType: 'Ok' })
  expect(await exchange(code)).toMatchObject({ resultType: 'Invalid' })
  expect(await exchange(await newCode(), 'tavicor://authcallback')).toMatchObject({ resultType: 'Invalid' })
  expect(await exchange(await newCode(), redirectUri, 'another')).toMatchObject({ resultType: 'Invalid' })
  const late = await newCode()
  now += 2 * MINUTE
  expect(await exchange(late)).toMatchObject({ resultType: 'Invalid' })
})

test('a lost renewal can be repeated; a token that comes back later ends the session', async () => {
  const first = await signUp()
  const second = (await renew(first.refresh_token)).data
  // Nobody got that answer: the application tries again with what it has.
  now += 25 * MINUTE
  const repeated = (await renew(first.refresh_token)).data
  expect(repeated?.refresh_token).toBe(second?.refresh_token)
  expect(new Date(repeated?.access_token_expiration ?? '').getTime()).toBe(now + 30 * MINUTE)

  const third = (await renew(repeated?.refresh_token)).data
  expect(third).toBeDefined()
  expect(await renew(first.refresh_token)).toMatchObject({ resultType: 'Invalid' })
  expect(await renew(third?.refresh_token)).toMatchObject({ resultType: 'Invalid' })
})

test('a renewal needs the secret and an untouched token of a session that is still alive', async () => {
  const { refresh_token } = await signUp()
  expect(await renew(refresh_token, 'guess')).toMatchObject({ resultType: 'Invalid' })
  expect(await renew(refresh_token.replace('.0.', '.1.'))).toMatchObject({ resultType: 'Invalid' })
  now += 91 * 24 * 60 * MINUTE
  expect(await renew(refresh_token)).toMatchObject({ resultType: 'Invalid' })
})

test('a session outlasts a clock that was set back and is put right again', async () => {
  const { refresh_token } = await signUp()
  now -= 2000 * 24 * 60 * MINUTE
  const { data } = await renew(refresh_token)
  now += 2000 * 24 * 60 * MINUTE
  expect(await renew(data?.refresh_token)).toMatchObject({ resultType: 'Ok' })
})

test('much is read only from somebody who is signed in', async () => {
  const { access_token } = await signUp()
  const send = async (token: string) => {
    const headers = { Authorization: `Bearer ${token}` }
    const answer = await fetch(`${cloud.url}/api/profiles`, {
      method: 'POST',
      headers,
      body: 'x'.repeat(100_000),
    })
    return answer.status
  }
  expect([await send('a guess'), await send(access_token)]).toEqual([413, 400])
})

test('nobody is signed out when the disk takes nothing', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const { refresh_token } = await signUp()
  removeFolder(dataFolder)
  writeFileSync(dataFolder, 'no folder any more')
  expect((await renew(refresh_token)).data?.refresh_token).toBe(refresh_token)
  expect(log.mock.calls.join()).not.toContain(refresh_token)
  log.mockRestore()
})

test('a damaged file is set aside, and what can be read of the others is kept', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  await signUp()
  await cloud.close()
  const accounts = join(dataFolder, 'accounts.json')
  writeFileSync(
    accounts,
    JSON.stringify([{ id: 'half a record' }, ...JSON.parse(readFileSync(accounts, 'utf8'))]),
  )
  writeFileSync(join(dataFolder, 'sessions.json'), '[{"id":')
  await start()
  expect((await submit(linkTo('/signin'), ada)).status).toBe(302)
  const aside = readdirSync(dataFolder).filter((name) => name.includes('damaged'))
  expect(aside.map((name) => name.split('.')[0]).sort()).toEqual(['accounts', 'sessions'])
  log.mockRestore()
})

test('only the owner can read the data, and no password is in it', async () => {
  await signUp()
  for (const name of readdirSync(dataFolder, { encoding: 'utf8', recursive: true })) {
    const entry = statSync(join(dataFolder, name))
    expect(entry.mode & 0o077, name).toBe(0)
    if (entry.isFile()) expect(readFileSync(join(dataFolder, name), 'utf8')).not.toContain(ada.password)
  }
})

test('guessing gets slower, also with many guesses at once, and the right password counts again', async () => {
  await signUp()
  const guess = () => submit(linkTo('/signin'), { ...ada, password: 'a guess' })
  const statuses = (await Promise.all(Array.from({ length: 8 }, guess))).map(({ status }) => status)
  expect(statuses.sort()).toEqual([400, 400, 400, 400, 400, 429, 429, 429])
  const paused = await submit(linkTo('/signin'), ada)
  expect(await paused.text()).toContain('Wait 30 seconds')
  now += 30_000
  expect((await submit(linkTo('/signin'), ada)).status).toBe(302)
  expect((await guess()).status).toBe(400)
})

test('an account is not made twice: the right password signs in, a wrong one is refused', async () => {
  await signUp()
  expect((await submit(linkTo('/signup/v2'), ada)).status).toBe(302)
  const refused = await submit(linkTo('/signup/v2'), { ...ada, password: 'another one' })
  expect(refused.status).toBe(400)
  expect(await refused.text()).toContain('already has an account')
})

test('codes go to known addresses only', async () => {
  const statusOf = async (to: string, clientId?: string) =>
    (await fetch(linkTo('/signin', '', to, clientId))).status
  for (const to of ['norvanta-beta://authcallback', 'tavicor://authcallback', `${cloud.url}/authcallback`])
    expect(await statusOf(to), to).toBe(200)
  for (const to of [
    'https://evil.example/authcallback',
    'http://localhost:3000/authcallback',
    'norvanta://authcallback/../x',
    'javascript:alert(1)',
    '',
  ])
    expect(await statusOf(to), to).toBe(400)
  expect(await statusOf(redirectUri, 'another')).toBe(400)
})

test('forms of other pages are refused, and so are foreign names for this computer', async () => {
  await signUp()
  const address = linkTo('/signin')
  for (const Origin of ['https://evil.example', 'null'])
    expect((await submit(address, ada, { Origin })).status).toBe(403)
  const bare = await fetch(address, { method: 'POST', body: new URLSearchParams(ada), redirect: 'manual' })
  expect(bare.status).toBe(403)

  const asked = request(`${cloud.url}/signin`, {
    headers: { Host: `evil.example:${new URL(cloud.url).port}` },
  })
  const [answer] = (await once(asked.end(), 'response')) as [IncomingMessage]
  expect(answer.resume().statusCode).toBe(421)
})

test('what people enter never becomes markup', async () => {
  const page = await submit(linkTo('/signin'), { email: '"><script>alert(1)</script>', password: 'x' })
  expect(await page.text()).not.toContain('<script>alert')
})

test('a remembered person can go on with one press, and anybody else can sign in', async () => {
  await signUp()
  const cookie = async (fields: Record<string, string>) => cookieOf(await submit(linkTo('/signin'), fields))
  const Cookie = await cookie({ ...ada, remember: 'on', browser })
  const read = async (more = '') => (await fetch(linkTo('/signin', more), { headers: { Cookie } })).text()
  expect(await read()).toContain('Continue as ada@example.com')
  expect(await read('&account=other')).toContain('type="password"')

  const goOn = (value: string, secret = browser) =>
    submit(linkTo('/signin'), { account: 'remembered', browser: secret }, { Cookie: value })
  expect(codeOf(await goOn(Cookie))).not.toBe('')
  expect((await goOn(Cookie.replace(/.$/, (last) => (last === 'A' ? 'B' : 'A')))).status).toBe(200)
  // Servers at other ports of this computer get the cookie, and nothing else.
  for (const guess of ['', 'a guess']) expect((await goOn(Cookie, guess)).status).toBe(200)
  expect(await cookie(ada)).toBe('norvanta_account=')
})

test('it can go away, come back at the same address, answer late and count', async () => {
  const { url } = cloud
  const rest = () => new RestClient({ baseUrl: url, isOnline: () => true }).sendGet('/api/nothing')
  await cloud.setReachable(false)
  expect(await rest()).toMatchObject({ resultType: 'NoResponse' })
  await cloud.setReachable(true)
  expect(cloud.url).toBe(url)
  expect(await rest()).toMatchObject({ resultType: 'NotFound' })

  cloud.delayAnswers(60_000)
  const pending = rest()
  await expect.poll(() => cloud.requestCounts['/api/nothing']).toBe(2)
  await cloud.setReachable(false)
  expect(await pending).toMatchObject({ resultType: 'NoResponse' })
})

test('another process steers it through a port of its own', async () => {
  const controls = await startControls(cloud)
  const order = (orders: object) => fetch(controls.url, { method: 'POST', body: JSON.stringify(orders) })
  expect((await order({ isReachable: false })).status).toBe(200)
  await expect(fetch(cloud.url)).rejects.toThrow()
  expect((await order({ isReachable: true })).status).toBe(200)
  await fetch(`${cloud.url}/api/nothing`)
  expect(await (await fetch(controls.url)).json()).toEqual({ '/api/nothing': 1 })
  expect((await order({ delayMs: 'long' })).status).toBe(400)
  await controls.close()
})
