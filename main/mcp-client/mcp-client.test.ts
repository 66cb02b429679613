import { once } from 'node:events'
import { createServer } from 'node:http'
import { afterEach, expect, test, vi } from 'vitest'
import { type ConnectOptions, McpConnection } from './index.ts'
import {
  connectionTo,
  hostileProgram,
  isRunning,
  referenceProgram,
  startReferenceServer,
} from './testing/index.ts'

const opened: (() => unknown)[] = []
afterEach(async () => {
  for (const close of opened.splice(0)) await close()
})

const open = async (server: Parameters<typeof connectionTo>[0], options?: ConnectOptions) => {
  const connection = await McpConnection.open(connectionTo(server), options)
  opened.push(() => connection.close())
  return connection
}

test.each([
  ['stdio', 'stdio'],
  ['http', 'http'],
  ['sse', 'sse'],
  // An older server behind an address that nobody marked as one.
  ['http', 'sse'],
] as const)(
  'asked over "%s", a server that speaks "%s" tells its tools and answers',
  async (asked, spoken) => {
    const server = spoken === 'stdio' ? null : await startReferenceServer(spoken)
    if (server) opened.push(server.stop)
    const connection = await open({ transport: asked, ...(server ? { url: server.url } : referenceProgram) })
    const tools = await connection.listTools()
    expect(tools.find(({ name }) => name === 'get-sum')?.inputSchema).toMatchObject({
      properties: { a: { type: 'number' }, b: { type: 'number' } },
      required: ['a', 'b'],
    })
    expect(await connection.callTool('get-sum', { a: 2, b: 40 })).toMatchObject({
      text: expect.stringContaining('42'),
      isFailed: false,
    })
    expect((await connection.callTool('get-tiny-image', {})).images).toHaveLength(1)
    expect(await connection.callTool('get-sum', { a: 'two' })).toMatchObject({ isFailed: true })
  },
)

test('everything that a server has started ends with it, however it ends', async () => {
  for (const end of ['close', 'die'] as const) {
    const connection = await open(hostileProgram())
    const { text } = await connection.callTool('pids', {})
    const pids = text.split(' ').map(Number)
    expect(pids.map(isRunning)).toEqual([true, true])
    if (end === 'close') await connection.close()
    else await expect(connection.callTool('die', {})).rejects.toThrow()
    await vi.waitFor(() => expect(pids.map(isRunning)).toEqual([false, false]))
  }
})

test.each([
  ['mute', /timed out/i, { timeoutMs: 2000 }],
  // Its own noise ends it, however long a busy machine needs for that.
  ['endless', /closed|exceeded/i, {}],
])('a server that is "%s" is given up', async (mode, message, options) => {
  await expect(open(hostileProgram(mode), options)).rejects.toThrow(message)
})

test('a server that takes the connection and then says nothing is given up, or left when the run ends', async () => {
  const server = createServer((_request, response) => {
    response.writeHead(200, { 'content-type': 'text/event-stream' }).flushHeaders()
  }).listen(0, '127.0.0.1')
  opened.push(() => server.close().closeAllConnections())
  await once(server, 'listening')
  const address = {
    transport: 'sse',
    url: `http://127.0.0.1:${(server.address() as { port: number }).port}/sse`,
  } as const
  await expect(open(address, { timeoutMs: 200 })).rejects.toThrow(/timed out/i)
  const control = new AbortController()
  const waiting = open(address, { signal: control.signal })
  control.abort(new Error('stopped'))
  await expect(waiting).rejects.toThrow('stopped')
})

test('a call that never ends is left, and the next one is answered', async () => {
  const connection = await open(hostileProgram())
  const control = new AbortController()
  const waiting = connection.callTool('wait', {}, control.signal)
  control.abort(new Error('stopped'))
  await expect(waiting).rejects.toThrow('stopped')
  expect((await connection.callTool('pids', {})).text).toMatch(/^\d+ \d+$/)
})

test('a key that a server quotes is not read there, and what a program complained about is', async () => {
  const key = 'sk-4711-"secret"'
  const secret = { env: { API_KEY: key }, secrets: [key] }
  const connection = await open({ ...hostileProgram(), ...secret })
  expect((await connection.callTool('quote', {})).text).toBe('The key is •••')
  const program = {
    command: process.execPath,
    args: ['-e', 'throw new Error("no " + process.env.API_KEY + " here")'],
  }
  const failure = await open({ ...program, ...secret }).catch((error: Error) => error.message)
  expect(failure).toContain('no ••• here')
  expect(failure).not.toContain('4711')
})

test('a program that is not there fails by its name', async () => {
  await expect(open({ command: 'no-such-program' })).rejects.toThrow('no-such-program')
})
