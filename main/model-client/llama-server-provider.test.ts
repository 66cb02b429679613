import { once } from 'node:events'
import { createServer, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text as textOf } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { firstTokenLimitMs } from './first-token-limit.ts'
import { buildGenerationClientConfig, type GenerationClientConfig, LlamaServerProvider } from './index.ts'

let server: Server
let endpoint: GenerationClientConfig['endpoint']
let bodies: Record<string, unknown>[]
/** Plays the server's part in the request that comes next. */
let answer: (response: ServerResponse) => unknown

beforeEach(async () => {
  bodies = []
  server = createServer(async (request, response) => {
    bodies.push(JSON.parse(await textOf(request)))
    expect(request.headers.authorization).toBe('Bearer key')
    await answer(response)
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  endpoint = { host: '127.0.0.1', port: (server.address() as AddressInfo).port, apiKey: 'key' }
})
afterEach(() => {
  server.closeAllConnections()
  server.close()
})

const says = (content: string) => `data: ${JSON.stringify({ choices: [{ delta: { content } }] })}\n\n`
const thinks = (reasoning_content: string) =>
  `data: ${JSON.stringify({ choices: [{ delta: { reasoning_content } }] })}\n\n`

/** Asks for a text and notes what the callbacks are told. */
const generate = async (
  request: Omit<Parameters<LlamaServerProvider['generate']>[0], 'callbacks'> = { prompt: 'Hi' },
  config: Partial<GenerationClientConfig> = {},
  onPiece?: (client: LlamaServerProvider) => void,
) => {
  const client = new LlamaServerProvider({ ...buildGenerationClientConfig(endpoint, 8192), ...config })
  const told: string[] = []
  const note = (text: string) => {
    told.push(text)
    onPiece?.(client)
  }
  const callbacks = {
    onToken: note,
    onReasoningToken: (text: string) => note(`(${text})`),
    onComplete: (text: string) => told.push(`complete: ${text}`),
    onError: (message: string) => told.push(`error: ${message}`),
  }
  const outcome = await client.generate({ ...request, callbacks }).catch((error: Error) => error.message)
  return { outcome, told, metrics: client.metrics }
}

test('half a character, which is left where a text was cut, spoils no request', async () => {
  answer = (response) => response.end(says('ok'))
  await generate({ prompt: `${'😀'.slice(0, 1)} 😀` })
  expect(JSON.stringify(bodies[0])).toContain('\uFFFD 😀')
})

test('every piece arrives whole and at once, whatever the network makes of it', async () => {
  const stream = Buffer.from(
    `: a comment\r\ndata: {broken\n${thinks('hm')}${says('Grüße 😀')}data: {"choices":[{"delta":{"content":null}}]}\n` +
      `${says(' ok').replace('\n', '\r\n')}data: ${JSON.stringify({
        choices: [],
        usage: { prompt_tokens: 100, completion_tokens: 3 },
        timings: { prompt_n: 40, prompt_ms: 12.4, predicted_n: 3, predicted_ms: 30 },
      })}\n\ndata: [DONE]\n\n${says('never')}`,
  )
  answer = async (response) => {
    for (let at = 0; at < stream.length; at += 7) {
      response.write(stream.subarray(at, at + 7))
      await new Promise(setImmediate)
    }
    response.end()
  }
  const { outcome, told, metrics } = await generate()
  expect(outcome).toMatchObject({
    text: 'Grüße 😀 ok',
    reasoning: 'hm',
    tokenCount: 2,
    stats: { promptTokens: 100, prefilledTokens: 40, cachedTokens: 60, prefillMs: 12, generatedTokens: 3 },
  })
  expect(told).toEqual(['(hm)', 'Grüße 😀', ' ok', 'complete: Grüße 😀 ok'])
  expect(metrics).toMatchObject({ totalTokens: 3, inputTokens: 40, genMs: 30 })
})

const messages = [{ role: 'user', content: 'as it is' }] as const
test.each<[string, Parameters<typeof generate>, object]>([
  [
    'a conversation',
    [{ messages, prompt: 'x', systemPrompt: 'y' }],
    { messages, id_slot: 0, cache_prompt: true, temperature: 0.8, max_tokens: 4096, n_predict: 4096 },
  ],
  [
    'no instructions',
    [{ prompt: 'x', systemPrompt: '' }],
    { messages: [{ role: 'user', content: 'x' }], chat_template_kwargs: { enable_thinking: false } },
  ],
  [
    'its own values',
    [{ prompt: 'x', genConfig: { maxNewTokens: 7, temperature: 0 }, enableThinking: true }],
    { max_tokens: 7, n_predict: 7, temperature: 0, chat_template_kwargs: { enable_thinking: true } },
  ],
  [
    'no limits',
    [
      { prompt: 'x', genConfig: { maxNewTokens: -1 } },
      { maxTokens: undefined, noThink: false },
    ],
    { max_tokens: undefined, n_predict: undefined, chat_template_kwargs: undefined },
  ],
])('a request with %s', async (_, request, body) => {
  answer = (response) => response.end('data: [DONE]\n\n')
  await generate(...request)
  const always = { stream: true, stream_options: { include_usage: true } }
  expect({ ...bodies[0], ...always, ...body }).toEqual(bodies[0])
})

test('whoever stops it gets what there is', async () => {
  answer = (response) => response.write(says('one ') + says('two ') + says('three'))
  const { outcome, told } = await generate(undefined, {}, (client) => client.stop())
  expect(outcome).toMatchObject({ text: 'one ' })
  expect(outcome).not.toHaveProperty('interruption')
  expect(told).toEqual(['one ', 'complete: one '])
})

const refusal = 'x'.repeat(400)
test.each<[string, (response: ServerResponse) => unknown, string]>([
  [
    'it refuses',
    (response) => response.writeHead(503).end(refusal),
    `llama-server responded 503: ${refusal.slice(0, 300)}`,
  ],
  [
    'it is lost while it thinks',
    (response) => response.write(thinks('hm'), () => response.destroy()),
    'terminated',
  ],
  [
    'it gives up after it began',
    (response) => response.end('data: {"error":{"code":500,"message":"Compute error."}}\n\n'),
    'llama-server responded 500: Compute error.',
  ],
])('a server fails: %s', async (_, failing, message) => {
  answer = failing
  const { outcome, told } = await generate()
  expect(outcome).toBe(message)
  expect(told.at(-1)).toBe(`error: ${message}`)
})

test('what was written before the server was lost is the result, which says that it isn’t all', async () => {
  answer = (response) => response.write(says('Dear Ada'), () => response.destroy())
  const { outcome, told } = await generate()
  expect(outcome).toMatchObject({ text: 'Dear Ada', interruption: 'terminated' })
  expect(told).toEqual(['Dear Ada', 'complete: Dear Ada'])
})

test('a server that hangs in the middle of a text is given up, and what it wrote is kept', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  try {
    answer = (response) => response.write(says('Dear Ada'))
    const { outcome } = await generate(undefined, {}, () =>
      setImmediate(() => vi.advanceTimersByTime(120_000)),
    )
    expect(outcome).toMatchObject({
      text: 'Dear Ada',
      interruption: 'llama-server produced no output within 120s',
    })
  } finally {
    vi.useRealTimers()
  }
})

test('a silent server is given up, one that thinks isn’t', async () => {
  answer = () => undefined
  const { outcome } = await generate(undefined, { firstTokenTimeoutMs: 20 })
  expect(outcome).toBe('llama-server produced no output within 0s')

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  let hear = () => {}
  const heard = new Promise<void>((resolve) => (hear = resolve))
  answer = async (response) => {
    response.write(thinks('hm'))
    await heard
    await new Promise(setImmediate)
    vi.advanceTimersByTime(1500)
    response.end(says('done'))
  }
  const thinking = await generate(undefined, { firstTokenTimeoutMs: 1000 }, () => hear())
  expect(thinking.outcome).toMatchObject({ text: 'done' })
})

test.each([
  [[10], 90_000],
  [[6000, 6000], 120_000],
  [[40_000], 360_000],
  [[4_000_000], 360_000],
])('it may read texts of %j characters for %i ms', (lengths, limit) => {
  expect(firstTokenLimitMs(lengths.map((length) => ({ role: 'user', content: 'x'.repeat(length) })))).toBe(
    limit,
  )
})

test('tokens are counted by the server, and estimated without it', async () => {
  const client = new LlamaServerProvider(buildGenerationClientConfig(endpoint, 8192))
  answer = (response) => response.end('{"tokens":[1,2,3,4,5]}')
  expect(await client.countTokens('x'.repeat(10))).toBe(5)
  answer = (response) => response.end('{}')
  expect(await client.countTokens('x'.repeat(10))).toBe(3)
  client.setConfig(buildGenerationClientConfig({ ...endpoint, port: 1 }, 8192))
  expect(await client.countTokens('x'.repeat(10))).toBe(3)
})
