import { createHash } from 'node:crypto'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { Router } from '../http/index.ts'
import { addUpdateFeed } from './index.ts'

const folder = mkdtempSync(join(tmpdir(), 'norvanta-'))
afterAll(() => removeFolder(folder))
const router = new Router()
addUpdateFeed(router, folder)

const get = (path: string) =>
  router.handle({
    method: 'GET',
    path,
    query: new URLSearchParams(),
    headers: {},
    body: Buffer.alloc(0),
    origin: 'http://cloud.test',
  })
const publish = (system: string, file: string) => {
  mkdirSync(join(folder, system), { recursive: true })
  writeFileSync(join(folder, system, file), `content of ${file}`)
}

test('a system without packages has no updates', async () => {
  expect(await get('/update/darwin_arm64/4.6.1')).toEqual({ status: 204 })
  expect(await get('/update/win32_x64/4.6.1/RELEASES')).toEqual({ status: 204 })
})

test('macOS hears of the newest version, and only when it is newer', async () => {
  for (const version of ['4.9.0', '4.10.0', '4.7.0']) publish('darwin_arm64', `norvanta-${version}.zip`)
  const reply = await get('/update/darwin_arm64/4.6.1')
  const { url, name } = JSON.parse(String(reply.body))
  expect(name).toBe('4.10.0')
  expect(String((await get(new URL(url).pathname)).body)).toBe('content of norvanta-4.10.0.zip')
  expect(await get('/update/darwin_arm64/4.10.0')).toEqual({ status: 204 })
})

test('Windows gets a list of packages with what proves them whole', async () => {
  const file = 'norvanta-4.7.0-full.nupkg'
  publish('win32_x64', file)
  const content = `content of ${file}`
  const hash = createHash('sha1').update(content).digest('hex').toUpperCase()
  expect((await get('/update/win32_x64/4.6.1/RELEASES')).body).toBe(`${hash} ${file} ${content.length}`)
  expect(String((await get(`/update/win32_x64/4.6.1/${file}`)).body)).toBe(content)
})

test('nothing but packages leaves the folder', async () => {
  writeFileSync(join(folder, 'accounts.json'), 'secret')
  for (const path of [
    'win32_x64/1/..%2Faccounts.json',
    '../1/accounts.json',
    '%2e%2e/1/accounts.json',
    '/1/accounts.json',
  ])
    expect((await get(`/update/${path}`)).status).toBe(404)
})
