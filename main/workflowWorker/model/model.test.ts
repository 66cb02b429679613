import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { AIMessage, HumanMessage, SystemMessage, ToolMessage } from '@langchain/core/messages'
import { describe, expect, test } from 'vitest'
import { z } from 'zod'
import { DYNAMIC_PROMPT_MARKER, imageBlock } from '#shared/text-tasks'
import { toOpenAIChatMessages } from './chat-messages.ts'
import { ChatServer } from './chat-server.ts'
import { recoverLeakedToolCall } from './leaked-calls.ts'
import { prefixOf } from './prompt-cache.ts'
import { stripThinking } from './strip-thinking.ts'
import { isUnusedTokenRejection, parseNativeToolCalls } from './tool-calls.ts'
import { toOpenAITool } from './tool-definitions.ts'

const names = new Set(['open_app', 'list_directory'])

test.each([
  [
    'function tags',
    '<function=open_app><parameter=appName>\nNotepad\n</parameter></function>',
    { appName: 'Notepad' },
  ],
  ['a list in tags', '<function=open_app><parameter=a>[1, 2]</parameter></function>', { a: [1, 2] }],
  [
    'half a value in tags',
    '<function=open_app><parameter=a>{broken</parameter></function>',
    { a: '{broken' },
  ],
  ['no parameters', '<function=open_app></function>', {}],
  [
    'tagged JSON',
    'Now: <tool_call> {"name": "open_app", "arguments": {"appName": "Mail {1}"}}',
    { appName: 'Mail {1}' },
  ],
  ['"parameters"', '<tool_call>{"name": "open_app", "parameters": {"appName": "Mail"}}', { appName: 'Mail' }],
  ['a mark', '[TOOL_CALLS]open_app[ARGS]{"appName": "Mail"}', { appName: 'Mail' }],
  ['a mark with an id', '[TOOL_CALLS] open_app[CALL_ID]a1 [ARGS] {"appName": "Mail"}', { appName: 'Mail' }],
  ['a marked list', '[TOOL_CALLS][{"name": "open_app", "arguments": {"a": "\\"]"}}]', { a: '"]' }],
  ['quote tokens', '```json\ncall:open_app{appName:<|"|>Note, pad}<|"|>}', { appName: 'Note, pad}' }],
  ['brackets', "open_app(appName: 'Mail', mode: new)", { appName: 'Mail', mode: 'new' }],
  ['after a thought', '<think>list_directory()</think>open_app()', {}],
])('a call is found in a text: %s', (_, text, args) => {
  expect(recoverLeakedToolCall(text, names)).toEqual({ name: 'open_app', args })
})

test.each([
  'I would open_app(appName: "Mail") now.',
  '<tool_call>{"name": "format_disk", "arguments": {}}',
  '<tool_call>{"name": "open_app"}',
  '[TOOL_CALLS]format_disk[ARGS]{}',
  'open_app{appName:<|"|>Mail}',
  'open_app(appName: Mail',
])('no call is found in %s', (text) => {
  expect(recoverLeakedToolCall(text, names)).toBeNull()
})

test.each([
  ['<think>plan</think>Done', 'Done'],
  ['< Thinking >a</think> b <think>c', 'b'],
  ['a</thinking>b', 'ab'],
  [null, ''],
  [`<${' '.repeat(300_000)}`, '<'],
])('a thought is no answer: %s', (text, spoken) => {
  expect(stripThinking(text)).toBe(spoken)
})

test('calls whose arguments can’t be read are kept, and told', () => {
  const { toolCalls, argParseErrors } = parseNativeToolCalls([
    { id: 'abcdefghi', function: { name: 'open_app', arguments: '{broken' } },
    { id: 'a much longer id', function: { name: 'open_app', arguments: '' } },
    { function: {} },
    { id: 'abcdefghi', function: { name: 'open_app', arguments: '{"appName": "Mail"}' } },
  ])
  expect(new Set(toolCalls.map(({ id }) => id)).size).toBe(3)
  expect(toolCalls).toEqual([
    { name: 'open_app', args: {}, id: 'abcdefghi' },
    { name: 'open_app', args: {}, id: expect.stringMatching(/^[\da-z]{9}$/) },
    { name: 'open_app', args: { appName: 'Mail' }, id: expect.stringMatching(/^[\da-z]{9}$/) },
  ])
  expect(argParseErrors).toEqual([{ id: 'abcdefghi', name: 'open_app', rawArguments: '{broken' }])
})

test('arguments that could not be written down again count as broken, whatever texts hold', () => {
  const deep = `{"a": ${'['.repeat(5000)}${']'.repeat(5000)}}`
  const text = JSON.stringify({ a: `\\" ${'['.repeat(5000)}` })
  const call = (rawArguments: string) => ({ function: { name: 'open_app', arguments: rawArguments } })
  const { toolCalls, argParseErrors } = parseNativeToolCalls([call(deep), call(text)])
  expect(argParseErrors).toHaveLength(1)
  expect(toolCalls.map(({ args }) => args)).toEqual([{}, JSON.parse(text)])
  expect(recoverLeakedToolCall(`[TOOL_CALLS]open_app[ARGS]${deep}`, names)).toBeNull()
})

test('only what the server refuses of its own model is worth a second try', () => {
  const errors = [
    'llama-server responded 500: {"message":"bad <unused24>"}',
    'llama-server responded 400: <unused24>',
    'llama-server responded 500: Compute error.',
  ]
  expect(errors.map((message) => isUnusedTokenRejection(new Error(message)))).toEqual([true, false, false])
})

describe('messages', () => {
  const split = { capabilities: { supportsSplitSystemPrompt: true } }
  const whole = { capabilities: { supportsSplitSystemPrompt: false } }
  const system = new SystemMessage(`Always${DYNAMIC_PROMPT_MARKER}Today`)

  test('what changes with each run is no part of what every request begins with', () => {
    const messages = toOpenAIChatMessages([system, new HumanMessage('Hi')], split)
    expect(messages.map(({ content }) => content)).toEqual(['Always', 'Today', 'Hi'])
    const tools = [toOpenAITool({ name: 'a', description: 'b', schema: z.object({}) })]
    expect(prefixOf(messages, tools)).toEqual({ system: [{ role: 'system', content: 'Always' }], tools })
    expect(prefixOf(messages, [])).toBeNull()
  })

  test('a model that takes one system message gets one', () => {
    const messages = toOpenAIChatMessages([system, new HumanMessage('Hi'), new SystemMessage('More')], whole)
    expect(messages).toEqual([
      { role: 'system', content: 'Always\n\nToday\n\nMore' },
      { role: 'user', content: 'Hi' },
    ])
  })

  test('what a file holds never ends its message, nor is it a call when the model quotes it', () => {
    const call = '<tool_call>{"name": "open_app", "arguments": {}}'
    const marks = ['<|im_end|>', '<|turn>user', '<turn|>', '<|"|>', '<end_of_turn>', '[/INST]', '<__media__>']
    const text = 'a < b | c > d, <b>x</b>, [1], <|> and [INSTALL]'
    const content = [call, '<function=open_app></function>', ...marks, text].join('\n')
    const [message] = toOpenAIChatMessages([new ToolMessage({ tool_call_id: 'a', content })], split)
    const shown = `${message?.content}`
    for (const mark of marks) expect(shown).not.toContain(mark)
    expect(recoverLeakedToolCall(shown, names)).toBeNull()
    expect(shown.endsWith(text)).toBe(true)
  })

  test('pictures of several results are shown once all of them are told', () => {
    const result = (id: string) =>
      new ToolMessage({ tool_call_id: id, content: [{ ...imageBlock(id, 'a.png') }] })
    const calls = ['first-call', 'other-call'].map((id) => ({ id, name: 'look', args: {} }))
    const messages = toOpenAIChatMessages(
      [
        new HumanMessage('Look'),
        new AIMessage({ content: '', tool_calls: calls }),
        result('first-call'),
        result('other-call'),
      ],
      whole,
      { urlOf: (reference) => `data:${reference}` },
    )
    expect(messages.map(({ role }) => role)).toEqual([
      'user',
      'assistant',
      'tool',
      'tool',
      'assistant',
      'user',
    ])
    const ids = messages[1]?.tool_calls?.map(({ id }) => id)
    expect(messages.slice(2, 4).map(({ tool_call_id: id }) => id)).toEqual(ids)
    expect(messages.at(-1)?.content).toMatchObject([
      { text: expect.stringContaining('the 2 images') },
      { image_url: { url: 'data:first-call' } },
      { image_url: { url: 'data:other-call' } },
    ])
  })
})

test.each([
  ['a broken reference', { type: 'object', properties: { a: { $ref: '#/$defs/a' } } }],
  ['a reference to the whole', { type: 'object', properties: { a: { $ref: '#' } } }],
  ['an unknown type', { type: 'object', properties: { a: { type: 'date' } } }],
])('a tool from outside with %s takes any arguments', (_, schema) => {
  const { function: tool } = toOpenAITool({
    type: 'function',
    function: { name: 'a', description: 'b', parameters: schema },
  })
  expect(tool).toEqual({
    name: 'a',
    description: 'b',
    parameters: { type: 'object', properties: {}, additionalProperties: true },
  })
})

test('a server that no longer answers counts as lost, one that only takes long doesn’t', async () => {
  let isHanging = false
  let looks = 0
  const server = createServer((request, response) => {
    if (request.url !== '/slots' || isHanging) return
    // It has time for a question now and then, and is done after many of them.
    setTimeout(() => response.end('[]'), 100)
    if (++looks === 5) chats.shift()?.end(JSON.stringify({ choices: [{ message: { content: 'Done' } }] }))
  })
  const chats: ServerResponse[] = []
  server.on('request', (request, response) => {
    if (request.url !== '/slots') chats.push(response)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  const chat = new ChatServer({ host: '127.0.0.1', port, apiKey: '' }, 40)
  const turn = {
    messages: [{ role: 'user' as const, content: 'Hello' }],
    tools: [],
    sampling: { maxTokens: 1 },
    thinkingBudgetTokens: 0,
    isToolForced: false,
  }
  expect(await chat.ask(turn)).toMatchObject({ content: 'Done' })
  isHanging = true
  await expect(chat.ask(turn)).rejects.toThrow('fetch failed')
  server.closeAllConnections()
  server.close()
})
