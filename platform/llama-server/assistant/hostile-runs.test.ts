import { expect, test, vi } from 'vitest'
import { z } from 'zod'
import { respondToUser } from '../../../main/workflowWorker/content/index.ts'
import { defineTool, harmless, nothing } from '../../../main/workflowWorker/tools/index.ts'
import type { PracticeRule } from '../practice-model.ts'
import { answer, call, playedAssistants } from '../testing/played-assistant.ts'
import type { PlayedRequest } from '../testing/played-model.ts'

/** Whatever a model does, each run ends with a message, and the next one works. */

const assistant = playedAssistants()

const look = defineTool({
  name: 'list_directory',
  input: z.object({ path: z.string().optional(), text: z.string().optional() }),
  touches: nothing,
  acts: harmless,
  brings: 'nothing',
  run: async ({ path }) => {
    if (path === 'fails') throw new Error('No such folder')
    return path === 'long' ? 'entry '.repeat(20_000) : `In ${path}: nothing`
  },
})
const open = defineTool({
  name: 'open_app',
  input: z.object({ appName: z.string() }),
  touches: nothing,
  acts: harmless,
  brings: 'nothing',
  run: async ({ appName }) => `Opened ${appName}`,
})
const tools = [look, open, respondToUser]

const hostile: Record<string, (request: PlayedRequest) => PracticeRule> = {
  'names no tool': () => call('___'),
  'names tools that there aren’t': () => call('launch_rocket', { to: 'moon' }),
  'writes broken arguments': () => call('list_directory', '{"path": "a'),
  'writes arguments that are a list': () => call('list_directory', '[1, 2]'),
  'writes arguments that no program can hold': () =>
    call('list_directory', `{"path": ${'['.repeat(5000)}${']'.repeat(5000)}}`),
  'writes wrong arguments': () => call('list_directory', { path: { deep: [1] } }),
  'repeats itself': () => call('list_directory', { path: 'a' }),
  'does the same for ever': () => call('open_app', { appName: 'Notes' }),
  'has every call fail': ({ messages }) =>
    call('list_directory', { path: 'fails', text: `${messages.length}` }),
  'says nothing': () => ({ says: '' }),
  'only thinks': () => ({ thinks: 'Hm. '.repeat(50) }),
  'never stops writing': () => ({ says: 'word '.repeat(20_000) }),
  'never stops writing a file': () => call('list_directory', { path: 'word '.repeat(20_000) }),
  'writes its call into the text': ({ last }) =>
    last.includes('nothing')
      ? answer('Nothing there')
      : { says: '<tool_call>{"name": "list_directory", "arguments": {"path": "b"}}' },
  'is refused by its server': () => ({ fails: { status: 500, message: 'Compute error.' } }),
  'breaks off': () => ({ says: 'one two three', breaksAfter: 1 }),
}

test('each of many bad models ends its run with a message', async () => {
  const { run, statuses } = await assistant(
    (request) => {
      const goal = request.messages.findLast(({ role }) => role === 'user')?.content
      return hostile[String(goal)]?.(request) ?? answer('Fine')
    },
    { tools },
  )
  for (const goal of Object.keys(hostile)) {
    const end = await run(goal)
    expect([goal, end?.message]).toEqual([goal, expect.stringMatching(/\S/)])
    const isSilent = /^(?:says nothing|only thinks)$/.test(goal)
    const expected = isSilent ? 'failed' : expect.stringMatching(/completed|failed/)
    expect([goal, end?.status]).toEqual([goal, expected])
    expect([goal, await run('Go on')]).toMatchObject([goal, { status: 'completed', message: 'Fine' }])
  }
  const ended = /canceled|failed|completed/
  for (let at = 1; at <= 2 * Object.keys(hostile).length; at++)
    expect(statuses(`run-${at}`).filter(({ status }) => ended.test(status))).toHaveLength(1)
})

test('a goal that is longer than the model can hold fails, and the next one doesn’t', async () => {
  const { run } = await assistant(() => answer('Fine'), { tools })
  const end = await run('word '.repeat(20_000))
  expect(end).toMatchObject({ status: 'failed', errorCode: 'CONTEXT_LIMIT_EXCEEDED' })
  expect(end?.message).toMatch(/\(\d+ tokens requested, 16384 tokens available\)/)
  expect(await run('Hello')).toMatchObject({ status: 'completed', message: 'Fine' })
})

test('output that the server itself refuses is asked for once more', async () => {
  const refused = {
    fails: { status: 500, message: 'The model produced output that does not match the expected format' },
  }
  const rules = [refused, answer('Better'), refused, refused]
  const { run, requests } = await assistant(() => rules.shift() ?? answer('Fine'), { tools })
  expect(await run('First')).toMatchObject({ status: 'completed', message: 'Better' })
  expect(requests.filter(({ last }) => last === 'First')).toHaveLength(2)
  expect(await run('Second')).toMatchObject({ status: 'failed' })
})

test.each([
  ['read', look, /earlier list_directory result dropped/],
  [
    'do',
    { ...look, category: 'act' as const },
    /The user asked: .{0,9}First.{0,9} You replied: .{0,9}Done 12/,
  ],
])(
  'a run may %s far more than the model can hold, and still knows what it was asked',
  async (_, tool, left) => {
    let turns = 0
    const { run, requests, events } = await assistant(
      () =>
        ++turns % 12 === 0
          ? answer(`Done ${turns}`)
          : call('list_directory', { path: 'long', text: `${turns}` }),
      { tools: [{ ...tool, isGathering: true }, respondToUser], contextTokens: 16_384 },
    )
    expect(await run('First')).toMatchObject({ status: 'completed' })
    expect(await run('Second')).toMatchObject({ status: 'completed', message: 'Done 24' })
    const last = JSON.stringify(requests.at(-1)?.messages)
    expect([last.includes('Second'), left.test(last)]).toEqual([true, true])
    expect(events('context-usage').at(-1)?.usage).toMatchObject({ trimmed: true, budgetTokens: 16_384 })
  },
)

test('a run that needs more room asks for it once, and leaves nothing out while it has it', async () => {
  let turns = 0
  const play = () =>
    ++turns === 8 ? answer('Done') : call('list_directory', { path: 'long', text: `${turns}` })
  const options = {
    tools: [{ ...look, isGathering: true }, respondToUser],
    contextTokens: 32_768,
    toldTokens: 8192,
  }
  const { run, send, settings, messages, events } = await assistant(play, options)
  const asked = () => messages.flatMap((message) => (message.type === 'call' ? [message] : []))
  const end = run('Read', { contextExpansionAvailable: true })
  const { callbackId, call: wanted } = await vi.waitUntil(() => asked()[0], { timeout: 30_000 })
  expect(wanted).toEqual({ name: 'expand-context', args: ['run-1'] })
  const { llamaEndpoint, backendInfo } = settings
  const update = { llamaEndpoint, backendInfo, slotContextSize: 32_768 }
  await send({
    type: 'answer-call',
    callbackId,
    answer: { success: true, result: { expanded: true, update } },
  })
  expect(await end).toMatchObject({ status: 'completed', message: 'Done' })
  expect(asked()).toHaveLength(1)
  expect(events('context-usage').at(-1)?.usage).toMatchObject({ trimmed: false, budgetTokens: 32_768 })
})

test('a server that dies ends the run as lost', async () => {
  const think = vi.fn(() => ({ says: 'Late', delayMs: 60_000 }))
  const { run, server } = await assistant(think, { tools })
  const end = run('Hello')
  await vi.waitUntil(() => think.mock.calls.length > 0, { timeout: 30_000 })
  server.kill('SIGKILL')
  expect(await end).toMatchObject({ status: 'failed', errorCode: 'SERVER_LOST' })
})
