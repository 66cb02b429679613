import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readdirSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { dirname, join } from 'node:path'
import { json } from 'node:stream/consumers'
import { describe, expect, test, vi } from 'vitest'
import { findFreePort } from '#main/model-runtime/process'
import { modelServers, program } from './testing/model-servers.ts'

const { start, practice, inFolder } = modelServers()

const hello = { messages: [{ role: 'user', content: 'Say hello' }], stream: true }

/** The events of a stream, without those that only end it. */
const eventsOf = (stream: string) =>
  stream
    .split('\n\n')
    .filter((event) => event.startsWith('data: {'))
    .map((event) => JSON.parse(event.slice('data: '.length)))

/** Everything is a text, a number or whatever it is; what is in it matters to nobody who reads the form. */
const formOf = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.slice(0, 1).map(formOf)
  if (typeof value !== 'object' || value === null) return value === null ? null : typeof value
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, formOf(part)]))
}

const real = process.env.NORVANTA_LLAMA_SERVER
const realModel = real && readdirSync(dirname(real)).find((name) => name.endsWith('.gguf'))
const candidates: [name: string, model: () => string][] = [
  ['a practice model', () => practice({ rules: [{ says: 'Hello, hello, hello, hello, hello!' }] })],
  ...(real && realModel ? [['the real server', () => join(dirname(real), realModel)] as const] : []),
].map(([name, model]) => [name as string, model as () => string])

describe.each(candidates)('with %s', (_, modelPath) => {
  test('requests are answered in the same form', async () => {
    const options = ['-c', '512', '-ngl', '0', '--parallel', '1', '--cache-ram', '16', '-lv', '4']
    const { ask, ready, log } = await start(
      modelPath(),
      ...options,
      ...['--device', 'none', '--slot-save-path', inFolder(), '--swa-full'],
    )
    await ready()
    const refused = await ask('/props', undefined, 'wrong')
    expect([refused.status, await refused.json()]).toMatchObject([401, { error: { code: 401 } }])
    expect(await (await ask('/props')).json()).toMatchObject({
      default_generation_settings: { n_ctx: 512 },
      total_slots: 1,
      modalities: { vision: false, audio: false },
    })
    const { tokens } = await (await ask('/tokenize', { content: 'Hello there', add_special: false })).json()
    expect(formOf(tokens)).toEqual(['number'])
    const probe = { prompt: 'hi', n_predict: 1, cache_prompt: false, temperature: 0 }
    expect(await (await ask('/completion', probe)).json()).toMatchObject({ stop: true, tokens_predicted: 1 })

    const request = { ...hello, max_tokens: 2, temperature: 0, stream_options: { include_usage: true } }
    const events = eventsOf(await (await ask('/v1/chat/completions', { ...request, id_slot: 0 })).text())
    const [first, second] = events
    expect(first.choices).toEqual([
      { finish_reason: null, index: 0, delta: { role: 'assistant', content: null } },
    ])
    expect(formOf(second.choices[0].delta)).toEqual({ content: 'string' })
    const [last, usage] = events.slice(-2)
    expect(last.choices).toEqual([{ finish_reason: 'length', index: 0, delta: {} }])
    expect(usage).toMatchObject({ choices: [], usage: { completion_tokens: 2 }, timings: { predicted_n: 2 } })

    const whole = await (await ask('/v1/chat/completions', { ...request, stream: false })).json()
    expect(whole).toMatchObject({ choices: [{ finish_reason: 'length', message: { role: 'assistant' } }] })
    expect(whole.usage.prompt_tokens - whole.timings.cache_n).toBe(whole.timings.prompt_n)
    // All but the end was read before.
    expect(whole.timings.cache_n).toBeGreaterThan(whole.usage.prompt_tokens / 2)

    const long = { messages: [{ role: 'user', content: 'word '.repeat(600) }], stream: true }
    const tooLong = await ask('/v1/chat/completions', long)
    expect(tooLong.status).toBe(400)
    expect((await tooLong.json()).error).toMatchObject({ type: 'exceed_context_size_error', n_ctx: 512 })

    const saved = await ask('/slots/0?action=save', { filename: 'a.bin' })
    expect(await saved.json()).toMatchObject({ id_slot: 0, filename: 'a.bin' })
    expect((await ask('/slots/0?action=restore', { filename: 'a.bin' })).status).toBe(200)
    expect((await ask('/slots/0?action=restore', { filename: 'b.bin' })).status).toBe(400)
    for (const part of ['n_ctx_slot = 512', 'K (f16)', 'prompt cache is enabled, size limit: 16 MiB'])
      expect(log()).toContain(part)
  })

  test('it ends when it is asked to, and at once when it can’t load the model', async () => {
    const { server, ready, ask } = await start(modelPath(), '-c', '512')
    await ready()
    // Asked to end before its first answer, the real server sometimes stays for ever.
    await (await ask('/completion', { prompt: 'hi', n_predict: 1 })).text()
    server.kill()
    await once(server, 'exit')
    expect(server.signalCode ?? server.exitCode).toBe(0)
    const missing = await start(inFolder('missing.gguf'))
    expect(await once(missing.server, 'exit')).toEqual([1, null])
  })
})

test('a practice model fails in the ways it was told to', async () => {
  const model = practice({
    rules: [
      { when: 'break', says: 'one two three', breaksAfter: 2 },
      { when: 'refuse', fails: { status: 500, message: 'Compute error.' } },
      { when: 'die', killed: 'SIGKILL', logs: ['vk::DeviceLostError: VK_ERROR_DEVICE_LOST'] },
      { thinks: 'Hm.', says: 'You said: {request}' },
    ],
    start: [{ cacheType: 'q8_0', exits: 1 }],
  })
  const strict = await start(model, '-ctk', 'q8_0', '-ctv', 'q8_0')
  expect(await once(strict.server, 'exit')).toEqual([1, null])

  const { server, ask, ready, log } = await start(model)
  await ready()
  const say = (content: string) =>
    ask('/v1/chat/completions', { messages: [{ role: 'user', content }], stream: true })
  const answer = eventsOf(await (await say('$& hello')).text()).map(({ choices }) => choices[0].delta)
  expect(answer.map(({ reasoning_content: thought = '' }) => thought).join('')).toBe('Hm.')
  expect(answer.map(({ content }) => content ?? '').join('')).toBe('You said: $& hello')
  expect((await say('refuse')).status).toBe(500)
  const broken = await say('break')
  await expect(broken.text()).rejects.toThrow()
  // Its last words may come after its end.
  const end = once(server, 'close')
  await say('die')
    .then((response) => response.text())
    .catch(() => undefined)
  expect(await end).toEqual([null, 'SIGKILL'])
  expect(log()).toContain('VK_ERROR_DEVICE_LOST')
})

test('a server whose parent is gone ends as well', async () => {
  const port = await findFreePort()
  const model = practice({ rules: [] })
  const note = inFolder('started')
  const parent = spawn('sh', ['-c', `"${program}" -m "${model}" --port ${port} & echo $! > "${note}"; wait`])
  const isUp = () =>
    fetch(`http://127.0.0.1:${port}/health`).then(
      () => true,
      () => false,
    )
  await vi.waitUntil(() => existsSync(note), { timeout: 30_000 })
  await vi.waitUntil(isUp, { timeout: 30_000, interval: 50 })
  parent.kill('SIGKILL')
  await vi.waitUntil(async () => !(await isUp()), { timeout: 30_000, interval: 50 })
})

test('a test may play the model itself: it gets each request and says what comes of it', async () => {
  const seen: string[] = []
  const modelOfTest = createServer(async (request, response) => {
    const { messages } = (await json(request)) as { messages: { content: string }[] }
    seen.push(messages.at(-1)?.content ?? '')
    response.end(JSON.stringify({ thinks: 'Hm.', calls: [{ name: 'look', arguments: { at: 'x' } }] }))
  }).listen(0, '127.0.0.1')
  await once(modelOfTest, 'listening')
  const { port: askPort } = modelOfTest.address() as AddressInfo
  const { ask, ready } = await start(practice({ rules: [{ askPort }] }))
  await ready()
  const request = { messages: [{ role: 'user', content: 'Look' }] }
  const { choices } = await (await ask('/v1/chat/completions', request)).json()
  modelOfTest.close()
  expect(seen).toEqual(['Look'])
  expect(choices[0]).toMatchObject({
    finish_reason: 'tool_calls',
    message: {
      reasoning_content: 'Hm.',
      tool_calls: [{ type: 'function', function: { name: 'look', arguments: '{"at":"x"}' } }],
    },
  })
})
