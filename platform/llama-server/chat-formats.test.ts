import { readdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { modelServers } from './testing/model-servers.ts'

/** What the real server refuses with the chat format of each family of models is refused here as well. */

const { start, practice } = modelServers()

const real = process.env.NORVANTA_LLAMA_SERVER
const folder = real ? dirname(real) : ''
const inFolder = (place: string, part: string) =>
  join(place, readdirSync(place).find((name) => name.includes(part)) ?? '')

const families = ['gemma', 'qwen', 'mistral'] as const
const servers = families.flatMap((family) => [
  {
    name: `a practice model called ${family}`,
    family,
    model: () => practice({ rules: [{ says: 'Hi' }] }, family),
    options: [],
  },
  ...(real
    ? [
        {
          name: `the real server with the format of ${family}`,
          family,
          model: () => inFolder(folder, '.gguf'),
          options: ['-t', '2', '--chat-template-file', inFolder(join(folder, 'templates'), family.slice(1))],
        },
      ]
    : []),
])

const system = { role: 'system', content: 'Be brief' }
const user = { role: 'user', content: 'Hello' }
const assistant = { role: 'assistant', content: 'Hello' }
const calls = (id: string, values = '{}') => ({
  role: 'assistant',
  content: '',
  tool_calls: [{ id, type: 'function', function: { name: 'look', arguments: values } }],
})
const result = (id: string) => ({ role: 'tool', content: 'Nothing', tool_call_id: id })
const id = 'a1b2c3d4e'

const conversations: Record<string, readonly [messages: readonly object[], refusedBy: readonly string[]]> = {
  'a call and its result': [[system, user, calls(id), result(id)], []],
  'a closed run and the next question': [[system, user, calls(id), result(id), assistant, user], []],
  'a question right after a result': [[system, user, calls(id), result(id), user], ['mistral']],
  'a question right after a call': [[system, user, calls(id), user], ['mistral']],
  'two questions': [[system, user, user], ['mistral']],
  'two system messages': [[system, system, user], ['mistral']],
  'a long id': [[system, user, calls('call_12345'), result('call_12345')], ['mistral']],
  'two answers at the end': [[system, user, assistant, assistant], families],
  'a call at the end': [[system, user, calls(id)], families],
  'half a character': [[{ role: 'user', content: '😀'.slice(0, 1) }], families],
  'broken arguments': [[system, user, calls(id, '{broken'), result(id)], families],
}

const schemas: Record<string, readonly [schema: object, refusedBy: readonly string[]]> = {
  'an open object': [{ type: 'object', properties: {}, additionalProperties: true }, []],
  'a reference to itself within a list': [
    {
      type: 'object',
      properties: { a: { $ref: '#/$defs/a' } },
      $defs: { a: { type: 'array', items: { $ref: '#/$defs/a' } } },
    },
    [],
  ],
  'a broken reference': [{ type: 'object', properties: { a: { $ref: '#/$defs/a' } } }, families],
  'a reference to the whole': [{ type: 'object', properties: { a: { $ref: '#' } } }, families],
  'a circular reference': [
    { type: 'object', properties: { a: { $ref: '#/$defs/a' } }, $defs: { a: { $ref: '#/$defs/a' } } },
    ['qwen', 'mistral'],
  ],
  'an unknown type': [{ type: 'object', properties: { a: { type: 'date' } } }, ['qwen', 'mistral']],
}

test.each(servers)('$name takes and refuses the same', async ({ family, model, options }) => {
  const { ask, ready } = await start(model(), '-c', '4096', ...options)
  await ready()
  const isRefused = async (messages: readonly object[], parameters: object) => {
    const tools = [{ type: 'function', function: { name: 'look', description: 'Look', parameters } }]
    const { status } = await ask('/v1/chat/completions', { messages, tools, max_tokens: 1 })
    return status !== 200
  }
  for (const [name, [messages, refusedBy]] of Object.entries(conversations))
    expect([name, await isRefused(messages, { type: 'object' })]).toEqual([name, refusedBy.includes(family)])
  for (const [name, [schema, refusedBy]] of Object.entries(schemas))
    expect([name, await isRefused([user], schema)]).toEqual([name, refusedBy.includes(family)])
})
