import OpenAI from 'openai'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { begins, report, say, sent, until } from '#main/workflow/testing'
import { address, ask, begun, endApi, key, prepareApi } from './testing.ts'

let client: OpenAI

beforeEach(async () => {
  await prepareApi()
  client = new OpenAI({ baseURL: `${address}/v1`, apiKey: key })
  await begins('own')
  report('own', { status: 'completed', message: 'Ready' })
})
afterEach(endApi)

const messages = [{ role: 'user', content: 'How warm is it in Rome?' }] as const
const callsWeather = (id: string, ...towns: string[]) => {
  const calls = towns.map((town) => ({ id: `${id}.${town}`, name: 'get_weather', arguments: { town } }))
  for (const call of calls) say({ type: 'event', event: { type: 'client-tool-calls', calls: [call] } })
}

test('the official client lists the models, and gets an answer of each', async () => {
  const { data } = await client.models.list()
  expect(data.map(({ id }) => id)).toEqual(['norvanta-agent', 'norvanta-model'])
  const asked = client.chat.completions.create({
    model: 'norvanta-model',
    messages: [{ role: 'system', content: 'Be brief' }, ...messages],
    temperature: 0.5,
    max_completion_tokens: 50,
    response_format: { type: 'json_object' },
  })
  const id = await begun(1)
  expect(sent('start')[1]?.run).toMatchObject({
    agentMode: 'model',
    modelSystemPrompt: 'Be brief',
    sampling: { temperature: 0.5, maxTokens: 50 },
    answerSchema: { type: 'object' },
  })
  report(id, { status: 'completed', message: '```\n{"degrees":30}\n```' })
  expect(await asked).toMatchObject({
    id,
    model: 'norvanta-model',
    choices: [{ message: { content: '{"degrees":30}' }, finish_reason: 'stop' }],
  })
  expect(await asked).not.toHaveProperty('norvanta')
})

test('a run that fails is told with its reason, and never repeated', async () => {
  const asked = client.chat.completions.create({ model: 'norvanta-agent', messages: [...messages] })
  const failed = expect(asked).rejects.toThrow('422 Too long')
  report(await begun(1), { status: 'failed', errorCode: 'CONTEXT_LIMIT_EXCEEDED', message: 'Too long' })
  await failed
  const streamed = client.chat.completions.create({
    model: 'norvanta-agent',
    messages: [...messages],
    stream: true,
  })
  report(await begun(2), { status: 'failed', errorCode: 'EXECUTION_FAILED', message: '' })
  const read = async () => {
    for await (const _ of await streamed);
  }
  await expect(read()).rejects.toThrow()
  expect(sent('start')).toHaveLength(3)
})

test.each([
  [{ model: 'other' }, 'model must be'],
  [{ response_format: { type: 'xml' } }, 'response_format.type must be'],
  [{ temperature: 3 }, 'temperature must be a number between 0 and 2'],
  [{ top_p: 2 }, 'top_p must be'],
  [{ max_tokens: 0 }, 'max_tokens must be'],
  [{ max_completion_tokens: 0, max_tokens: 5 }, 'max_completion_tokens must be'],
  [{ tools: [{ type: 'function', function: { name: 'a' } }] }, 'tools[0].function.description is required'],
])('a client reads of the fields that it has sent: %j', async (more, message) => {
  const response = await ask('POST', '/v1/chat/completions', { messages, ...more })
  const { error } = await response.json()
  expect([response.status, error.message.slice(0, message.length)]).toEqual([400, message])
})

test.each([false, true])('its own loop has tools called twice in a row; as a stream: %s', async (stream) => {
  const look = vi.fn(({ town }: { town: string }) => ({ degrees: town.length }))
  const tools = [
    {
      type: 'function' as const,
      function: {
        name: 'get_weather',
        description: 'Tells the weather',
        parameters: { type: 'object', properties: { town: { type: 'string' } } },
        parse: (text: string) => JSON.parse(text) as { town: string },
        function: look,
      },
    },
  ]
  const request = { model: 'norvanta-agent', messages: [...messages], tools }
  const runner = stream
    ? client.chat.completions.runTools({ ...request, stream, stream_options: { include_usage: true } })
    : client.chat.completions.runTools(request)
  const id = await begun(1)
  callsWeather('first', 'Rome', 'Bern')
  await until(() => sent('tool-results').length).toBe(1)
  expect(sent('tool-results')[0]?.results).toEqual([
    { id: 'first.Rome', result: '{"degrees":4}' },
    { id: 'first.Bern', result: '{"degrees":4}' },
  ])
  callsWeather('second', 'Paris')
  await until(() => sent('tool-results').length).toBe(2)
  report(id, { status: 'completed', message: 'Paris it is' })
  expect(await runner.finalContent()).toBe('Paris it is')
  expect([look.mock.calls.length, sent('start').length]).toEqual([3, 2])
})
