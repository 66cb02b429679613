import { once } from 'node:events'
import { createServer, type IncomingMessage, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { endpoint, listWith, recordWith } from './endpoints.ts'
import { queryStringSerialize, RestClient } from './rest-client.ts'

const sessionExpired = 'Your session has expired. Please sign in and try again.'
const unexpected = 'An unexpected error has occurred. Please try again later.'

let server: Server
let baseUrl: string
let answer: { status: number; body?: string | undefined; first?: () => void }
let seen: { message: IncomingMessage; body: string }[]
let isOnline: boolean
let token: string | null

beforeAll(async () => {
  server = createServer(async (message, response) => {
    let body = ''
    for await (const chunk of message) body += chunk
    seen.push({ message, body })
    answer.first?.()
    if (answer.status === 0) message.socket.destroy()
    else response.writeHead(answer.status, { 'Content-Type': 'application/json' }).end(answer.body)
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  baseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})

afterAll(() => {
  server.closeAllConnections()
  server.close()
})

beforeEach(() => {
  answer = { status: 200 }
  seen = []
  isOnline = true
  token = null
})

const client = () => new RestClient({ baseUrl, isOnline: () => isOnline, readAccessToken: () => token })

test.each([
  [200, '{"name":"Ada"}', 'Ok', [], { name: 'Ada' }],
  [200, 'false', 'Ok', [], false],
  [204, undefined, 'Ok', [], {}],
  [201, '{}', 'Unexpected', [unexpected]],
  [400, '["First","Second"]', 'Invalid', ['First']],
  [400, '{"Email":["Too long","Too odd"],"Name":"Missing"}', 'Invalid', [['Too long', 'Too odd']]],
  [400, '{"error":null,"Responses[0].Content":["Deep inside"]}', 'Invalid', ['Deep inside']],
  [400, undefined, 'Invalid', [unexpected]],
  [400, '<html>', 'Invalid', [unexpected]],
  [400, '[]', 'Invalid', [unexpected]],
  [401, '[]', 'Unexpected', [unexpected]],
  [403, '[]', 'Unauthorized', [sessionExpired]],
  [404, '[]', 'NotFound', ['Unable to find the given resource.']],
  [500, '[]', 'Unexpected', [unexpected]],
  [0, undefined, 'NoResponse', ['The server did not respond.']],
])('status %i with %s becomes %s', async (status, body, resultType, errors, data?: unknown) => {
  answer = { status, body }
  expect(await client().sendGet('/thing')).toEqual({
    resultType,
    errors,
    ...(data !== undefined && { data }),
  })
})

test('what somebody on the way answers with a good status is no answer of the cloud', async () => {
  const plain = endpoint<object, unknown>('GET', '/thing')
  const record = recordWith(endpoint<object, { id: string }>('GET', '/thing'), 'id')
  const list = listWith(endpoint<object, { id: string }[]>('GET', '/thing'), 'id')
  const takenFor = async (row: typeof plain, body: string) => {
    answer = { status: 200, body }
    return (await client().call(row, {})).resultType
  }
  const kinds = (body: string) => Promise.all([takenFor(record, body), takenFor(list, body)])
  expect(await takenFor(plain, '{}')).toBe('Ok')
  expect(await takenFor(plain, '<html>Log in</html>')).toBe('NoResponse')
  expect(await kinds('{"id":"a"}')).toEqual(['Ok', 'NoResponse'])
  for (const body of ['[]', '[{"id":"a"}]']) expect(await kinds(body)).toEqual(['NoResponse', 'Ok'])
  for (const body of ['', '{}', '{"id":null}', 'null', '"a"', '[null]', '[{"id":"a"},{}]', '{"id":'])
    expect(await kinds(body)).toEqual(['NoResponse', 'NoResponse'])
})

test('a refusal of a call for a file is still readable', async () => {
  answer = { status: 400, body: '["No such package"]' }
  expect(await client().sendGetFile('/package')).toMatchObject({ errors: ['No such package'] })
})

test('without a network nothing is sent, and an answer that came after it went counts for nothing', async () => {
  isOnline = false
  expect(await client().sendPost('/thing', {})).toMatchObject({ resultType: 'Offline' })
  expect(seen).toHaveLength(0)

  isOnline = true
  answer.first = () => {
    isOnline = false
  }
  expect(await client().sendPost('/thing', {})).toMatchObject({ resultType: 'Offline' })
})

test('every request carries the token of the moment, and none when there is none', async () => {
  const rest = client()
  token = 'one'
  await rest.sendGet('/thing')
  token = null
  rest.setCommandToken('command')
  await rest.sendGet('/thing')
  expect(seen.map(({ message }) => message.headers.authorization)).toEqual(['Bearer one', undefined])
  expect(seen[1]?.message.headers['x-command-token']).toBe('command')
})

test('without a token reader the token that was set stays in force', async () => {
  const rest = new RestClient({ baseUrl, isOnline: () => true })
  rest.overrideToken('kept')
  await rest.sendGet('/thing')
  await rest.sendGet('/thing')
  expect(seen.map(({ message }) => message.headers.authorization)).toEqual(['Bearer kept', 'Bearer kept'])
})

test('a file goes to a foreign address without our headers, and its progress in whole percents', async () => {
  token = 'secret'
  const rest = client()
  rest.setCommandToken('command')
  const percents: number[] = []
  const song = new File(['la la la'], 'song.mp3', { type: 'audio/mpeg' })
  await rest.putFile(`${baseUrl}/storage`, song, (percent) => percents.push(percent))
  const [{ message, body } = { message: undefined, body: '' }] = seen
  expect(body).toBe('la la la')
  expect(message?.headers).toMatchObject({ 'content-type': 'audio/mp3' })
  expect(message?.headers).not.toHaveProperty('authorization')
  expect(message?.headers).not.toHaveProperty('x-command-token')
  expect(percents.at(-1)).toBe(100)
})

test('an upload is a form with one part named "file"', async () => {
  await client().uploadFile('/package', new File(['content'], 'a skill.zip'))
  expect(seen[0]?.message.headers['content-type']).toMatch(/^multipart\/form-data; boundary=/)
  expect(seen[0]?.body).toContain('name="file"; filename="a skill.zip"')
})

test('a query keeps empty texts, drops missing values and encodes the rest', () => {
  const record = { 'a name': 'x & y', none: null, missing: undefined, empty: '', zero: 0 }
  expect(queryStringSerialize(record)).toBe('a%20name=x%20%26%20y&empty=&zero=0')
  expect(queryStringSerialize({})).toBe('')
})
