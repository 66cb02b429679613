import { once } from 'node:events'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { RestClient } from '#shared/cloud'
import { fetchOutside } from './fetch-outside.ts'

let server: Server
let url: string
let answer: (request: IncomingMessage, response: ServerResponse) => void

beforeEach(async () => {
  server = createServer((request, response) => answer(request, response)).listen(0, '127.0.0.1')
  await once(server, 'listening')
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterEach(() => {
  server.closeAllConnections()
  server.close()
})

test('the cloud is asked and answers as over any other way', async () => {
  const seen: unknown[] = []
  answer = async (request, response) => {
    seen.push([request.method, request.headers.authorization, await text(request)])
    response.setHeader('content-type', 'application/json').end('{"name":"owl"}')
  }
  const cloud = new RestClient({ baseUrl: url, isOnline: () => true, fetch: fetchOutside as typeof fetch })
  cloud.overrideToken('mine')
  expect(await cloud.sendPost('/models', { id: 3 })).toMatchObject({
    resultType: 'Ok',
    data: { name: 'owl' },
  })
  expect(seen).toEqual([['POST', 'Bearer mine', '{"id":3}']])
})

test('a redirect is followed, or told with where it leads', async () => {
  answer = (request, response) =>
    request.url === '/'
      ? response.writeHead(302, { Location: '/there', 'Set-Cookie': ['a=1', 'b=2'] }).end()
      : response.end('there')
  expect(await (await fetchOutside(url)).text()).toBe('there')
  const told = await fetchOutside(url, { redirect: 'manual' })
  expect([told.status, told.headers.get('location')]).toEqual([302, `${url}/there`])
})

test('whoever stops reading, or gives up, ends the request', async () => {
  for (const end of ['cancel', 'abort'] as const) {
    let hasEnded: Promise<unknown> | undefined
    answer = (_request, response) => {
      hasEnded = once(response, 'close')
      response.write('first')
    }
    const control = new AbortController()
    const { body } = await fetchOutside(url, { signal: control.signal })
    const reader = body?.getReader()
    expect(Buffer.from((await reader?.read())?.value ?? []).toString()).toBe('first')
    if (end === 'cancel') await reader?.cancel()
    else {
      control.abort(new Error('Given up'))
      await expect(reader?.read()).rejects.toThrow('Given up')
    }
    await hasEnded
  }
})
