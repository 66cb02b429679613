import { createServer, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { WhisperMessage, WhisperRequest } from './index.ts'
import { WhisperWorkerService } from './whisper-worker-service.ts'

let servers: Server[]
let posted: WhisperMessage[]
let service: WhisperWorkerService

/** A server that answers each utterance as told. */
const startServer = async (answer: (response: ServerResponse) => unknown) => {
  const server = createServer((request, response) => {
    request.resume().on('end', () => answer(response))
  })
  servers.push(server)
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return { host: '127.0.0.1', port: (server.address() as AddressInfo).port }
}
const says = (text: string) => (response: ServerResponse) => response.end(JSON.stringify({ text }))
const context = { language: 'en', vocabulary: ['Norvanta'] }
const order = {
  type: 'transcribe',
  utteranceId: 'one',
  audio: new Float32Array(16),
  typeCommands: ['type', 'write down'],
  isDictationMode: true,
} as const satisfies WhisperRequest

beforeEach(() => {
  servers = []
  posted = []
  service = new WhisperWorkerService((message) => posted.push(message))
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => {
  for (const server of servers) {
    server.closeAllConnections()
    server.close()
  }
})

test.each([
  ['typed after other texts', ' Um, hello there.\n', true, ' Hello there.'],
  ['in a script without spaces', '你好。', true, '你好。'],
  ['a command before it', ' Type hello there.', false, ' Hello there.'],
  ['a command of two words', ' Write down: hello.', false, ' Hello.'],
  ['a command that was misheard', ' Typed hello.', false, ' Hello.'],
  ['nothing but the command', ' Type.', false, ''],
  ['words like a command', ' Type hello.', true, ' Type hello.'],
  ['a noise', ' (door closes)', true, ''],
])('a text is ready to be typed: %s', async (_name, written, isDictationMode, text) => {
  const endpoint = await startServer(says(written))
  await service.receive({ type: 'initialize', endpoint, ...context })
  await service.receive({ type: 'listen' })
  await service.receive({ ...order, isDictationMode })
  expect(posted).toEqual([
    { type: 'load-update', update: { status: 'ready' } },
    { type: 'started', utteranceId: 'one' },
    { type: 'final', utteranceId: 'one', text },
  ])
})

test('an utterance whose server died is sent to the next one, once', async () => {
  const dying = await startServer((response) => response.destroy())
  await service.receive({ type: 'initialize', endpoint: dying, ...context })
  await service.receive({ type: 'listen' })
  const kinds = () => posted.splice(0).map(({ type }) => type)
  kinds()
  const written = service.receive(order)
  await expect.poll(() => posted.at(-1)?.type).toBe('server-unavailable')
  await service.receive({ type: 'change-context', endpoint: await startServer(says(' Saved.')), ...context })
  await written
  expect(posted.at(-1)).toEqual({ type: 'final', utteranceId: 'one', text: ' Saved.' })
  kinds()

  await service.receive({ type: 'change-context', endpoint: dying, ...context })
  const lost = service.receive(order)
  await expect.poll(() => posted.at(-1)?.type).toBe('server-unavailable')
  await service.receive({ type: 'change-context', endpoint: dying, ...context })
  await lost
  expect(kinds()).toEqual(['started', 'server-unavailable', 'error'])
})

test('nothing is told of what was said before an interruption', async () => {
  const endpoint = await startServer(() => undefined)
  await service.receive({ type: 'initialize', endpoint, ...context })
  await service.receive({ type: 'listen' })
  posted.length = 0
  const written = service.receive(order)
  await service.receive({ type: 'stop', isInterrupted: true })
  await written
  expect(posted).toEqual([{ type: 'started', utteranceId: 'one' }])
  await service.receive({ ...order, utteranceId: 'two' })
  expect(posted.at(-1)).toEqual({ type: 'error', utteranceId: 'two', message: 'Nobody listens' })
})
