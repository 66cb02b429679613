import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { z } from 'zod'
import type { BuiltInToolName } from '#shared/automation'
import { removeFolder } from '#shared/lib/testing'
import { contentTools, respondToUser } from '../../../main/workflowWorker/content/index.ts'
import {
  defineTool,
  harmless,
  nothing,
  type Tool,
  type ToolContext,
} from '../../../main/workflowWorker/tools/index.ts'
import type { PracticeRule } from '../practice-model.ts'
import { answer, call, playedAssistants } from '../testing/played-assistant.ts'

const assistant = playedAssistants()

/** Tools that only note what they are called with. */
const notingTools = () => {
  const done: string[] = []
  const tool = (name: BuiltInToolName, more: Partial<Pick<Tool, 'acts' | 'isDoneOnce'>> = {}) =>
    defineTool({
      touches: nothing,
      acts: harmless,
      brings: 'nothing',
      ...more,
      name,
      input: z.object({ path: z.string() }),
      run: async ({ path }) => {
        done.push(`${name} ${path}`)
        return `Done: ${path}`
      },
    })
  const tools = [
    tool('list_directory'),
    tool('write_user_file'),
    tool('append_to_file', { isDoneOnce: true }),
    tool('delete_path', { acts: () => [{ does: 'delete', target: '~' }] }),
    respondToUser,
  ]
  return { done, tools }
}

/** One rule after the other, whatever is asked. */
const inOrder = (...rules: readonly PracticeRule[]) => {
  let at = 0
  return () => rules[at++] ?? answer('Done.')
}

test('a goal gets an answer, and the next one knows what was said before', async () => {
  const { run, requests, messages, statuses } = await assistant(({ last }) => answer(`You said: ${last}`), {
    tools: [respondToUser],
  })
  expect(messages.slice(-1)).toMatchObject([
    { type: 'status', update: { requestId: 'warm', status: 'idle' } },
  ])
  expect(await run('Hello')).toMatchObject({ status: 'completed', message: 'You said: Hello' })
  expect(statuses('run-1').map(({ status }) => status)).toEqual([
    'thinking',
    'executing-start',
    'executing-complete',
    'completed',
  ])
  expect(await run('And now?')).toMatchObject({ message: 'You said: And now?' })
  const said = requests.at(-1)?.messages.filter(({ role }) => role !== 'system')
  expect(said?.map(({ role, content }) => [role, content])).toEqual([
    ['user', 'Hello'],
    ['assistant', ''],
    ['tool', 'You said: Hello'],
    ['assistant', 'You said: Hello'],
    ['user', 'And now?'],
  ])
})

test.each<[what: string, rules: PracticeRule[], status: string, message: string]>([
  [
    'an answer that begins like a failure',
    [answer('Error 5 means: no access.')],
    'completed',
    'Error 5 means: no access.',
  ],
  ['words before nothing', [{ says: 'Good morning' }, { says: '' }], 'completed', 'Good morning'],
  [
    'nothing after a success',
    [call('write_user_file', { path: 'a' }), { says: '' }, { says: '' }],
    'completed',
    'Task completed.',
  ],
  [
    'nothing after a repetition',
    [...Array(2).fill(call('append_to_file', { path: 'a' })), { says: '' }, { says: '' }],
    'completed',
    'Task completed.',
  ],
  [
    'nothing after a failure',
    [call('write_user_file', { path: 'a' }), call('write_user_file', {}), { says: '' }, { says: '' }],
    'failed',
    'The assistant gave no answer. Please try again.',
  ],
])('%s ends a run as it went', async (_, rules, status, message) => {
  const { run } = await assistant(inOrder(...rules), notingTools())
  expect(await run('Hello')).toMatchObject({ status, message })
})

test('what was cut from a long answer of a tool can be read', async () => {
  const names = Array.from({ length: 2000 }, (_, index) => `App${index}`)
  const list = defineTool({
    name: 'get_installed_apps',
    touches: nothing,
    acts: harmless,
    brings: 'nothing',
    input: z.object({}),
    run: async () => names.join(),
  })
  const play = inOrder(
    call('get_installed_apps'),
    call('get_stored_content', { contentRef: 's1', from: 6000 }),
  )
  const { run, requests } = await assistant(play, { tools: [list, ...contentTools, respondToUser] })
  await run('Which apps are there?')
  const [cut, middle] = requests.slice(-2).map(({ last }) => last)
  expect([cut?.includes('App1000,'), middle?.includes('App1000,')]).toEqual([false, true])
})

test('whoever doesn’t know the conversation gets it with the run', async () => {
  const first = await assistant(() => answer('Blue'), { tools: [respondToUser] })
  await first.run('My favourite colour?')
  const second = await assistant(() => answer('Yes'), { tools: [respondToUser] })
  const conversation = { conversationId: 'old', messages: first.kept(), contentItems: [] }
  expect(await second.run('Really?', { conversation })).toMatchObject({ status: 'completed' })
  const said = second.requests.at(-1)?.messages.map(({ content }) => content)
  expect(said?.slice(1)).toEqual(['My favourite colour?', '', 'Blue', 'Blue', 'Really?'])
})

test('a long conversation is not read again after a restart', async () => {
  const slotFolder = mkdtempSync(join(tmpdir(), 'norvanta-slots-'))
  const options = { tools: [respondToUser], slotFolder }
  const first = await assistant(() => answer('Yes'), options)
  await first.run(`Remember this. ${'A line of the notes. '.repeat(800)}`)
  await vi.waitUntil(() => readdirSync(slotFolder).some((name) => name.startsWith('conv-')), {
    timeout: 30_000,
  })
  const second = await assistant(() => answer('Yes'), options)
  const conversation = { conversationId: 'old', messages: first.kept(), contentItems: [] }
  // The next day, which the instructions must not tell.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 60 * 60 * 1000 })
  expect(await second.run('Do you?', { conversation })).toMatchObject({ status: 'completed' })
  vi.useRealTimers()
  removeFolder(slotFolder)
  expect(second.requests.at(-1)?.last).toMatch(/^Do you\?\n\n\[Today is /)
  const { inputTokens } = second.events('usage-metrics')[0]?.metrics ?? {}
  expect(second.events('context-usage')[0]?.usage.usedTokens).toBeGreaterThan(3000)
  expect(inputTokens).toBeLessThan(100)
})

test.each([true, false])('a picture reaches a model that reads pictures: %s', async (readsImages) => {
  const { run, requests } = await assistant(() => answer('I see'), { tools: [respondToUser], readsImages })
  const folder = mkdtempSync(join(tmpdir(), 'norvanta-pictures-'))
  const attachments = ['cat.bmp', 'dog.webp'].map((name) => {
    const path = join(folder, name)
    writeFileSync(path, 'picture')
    return { kind: 'file' as const, name, path }
  })
  expect(await run('What is it?', { attachments })).toMatchObject({ status: 'completed', message: 'I see' })
  removeFolder(folder)
  const said = JSON.stringify(requests.at(-1)?.messages.at(-1)?.content)
  const bmp = `data:image/bmp;base64,${Buffer.from('picture').toString('base64')}`
  expect([said.includes(bmp), said.includes('Could not read the attached image: \\"dog.webp')]).toEqual([
    readsImages,
    readsImages,
  ])
  expect(said.includes('(cat.bmp, dog.webp), but the AI model')).toBe(!readsImages)
})

test.each([
  ['approve', { type: 'approve' }, ['delete_path a'], 'Done: a'],
  ['reject', { type: 'reject' }, [], 'rejected'],
  [
    'edit',
    { type: 'edit', editedAction: { name: 'delete_path', args: { path: 'b' } } },
    ['delete_path b'],
    'Done: b',
  ],
  ['nothing', undefined, [], 'rejected'],
] as const)('what is dangerous waits for the person: %s', async (_, decision, expected, told) => {
  const { done, tools } = notingTools()
  // The model doesn't even know the tool's right name.
  const play = inOrder(call('Delete a file or folder', { Path: 'a' }), answer('Done.'))
  const { run, approval, send, requests, statuses } = await assistant(play, { tools })
  const end = run('Delete a')
  const { requestId, actionRequests } = await approval()
  expect(actionRequests).toMatchObject([{ name: 'delete_path', args: { path: 'a' } }])
  expect(statuses('run-1').at(-1)).toMatchObject({ status: 'waitingForUser' })
  expect(done).toEqual([])
  const decisions = decision ? [decision] : []
  await send({ type: 'decide-tools', decisions: { requestId: 'another', decisions: [{ type: 'approve' }] } })
  await send({ type: 'decide-tools', decisions: { requestId, decisions } })
  await send({ type: 'decide-tools', decisions: { requestId, decisions: [{ type: 'approve' }] } })
  expect(await end).toMatchObject({ status: 'completed' })
  expect(done).toEqual(expected)
  const made = statuses('run-1').find((status) => status.status === 'executing-complete')
  expect(made?.message).toBe(decision?.type === 'edit' ? '{"path":"b"}' : '{"path":"a"}')
  expect(requests.at(-1)?.last).toContain(told)
})

test('what takes longer to write than most answers gets the room, or is to be written in parts', async () => {
  const { done, tools } = notingTools()
  const long = (words: number) => 'word '.repeat(words)
  const play = inOrder(
    ...Array.from({ length: 2 }, () => call('write_user_file', { path: long(3000) })),
    ...Array.from({ length: 2 }, () => call('write_user_file', { path: long(20_000) })),
  )
  const { run, requests } = await assistant(play, { tools, contextTokens: 32_768 })
  expect(await run('Write much')).toMatchObject({ status: 'completed' })
  expect(done).toEqual([`write_user_file ${long(3000)}`])
  expect(requests.at(-1)?.last).toContain('it was too long and broke off')
})

test('nobody is asked twice about what they rejected', async () => {
  const { done, tools } = notingTools()
  const play = inOrder(call('delete_path', { path: 'a' }), call('delete_path', { path: 'a' }))
  const { run, approval, send, events, requests } = await assistant(play, { tools })
  const end = run('Delete a')
  const { requestId } = await approval()
  await send({ type: 'decide-tools', decisions: { requestId, decisions: [{ type: 'reject' }] } })
  expect(await end).toMatchObject({ status: 'completed' })
  expect([events('tool-approval').length, done]).toEqual([1, []])
  expect(requests.at(-1)?.last).toContain('Action already blocked')
})

test('a cancel keeps calls from being made that wait for another one', async () => {
  const { done, tools } = notingTools()
  let finish: (text: string) => void = () => undefined
  const slow = defineTool({
    name: 'open_app',
    input: z.object({}),
    touches: nothing,
    acts: harmless,
    brings: 'nothing',
    run: () => new Promise<string>((resolve) => (finish = resolve)),
  })
  const calls = [call('open_app'), call('write_user_file', { path: 'a' })].flatMap((rule) => rule.calls ?? [])
  const { run, send, statuses } = await assistant(() => ({ calls }), { tools: [...tools, slow] })
  const end = run('Open and write')
  await expect.poll(() => statuses('run-1').map(({ toolName }) => toolName)).toContain('open_app')
  await send({ type: 'cancel', requestId: 'run-1' })
  finish('Opened')
  await end
  // Waits for all that is still being done.
  await send({ type: 'terminate' })
  expect(done).toEqual([])
})

test('calls of one turn are made in their order, and the answer waits for how they went', async () => {
  const { done, tools } = notingTools()
  const write = (path: unknown) => ({ name: 'write_user_file', arguments: { path } })
  const say = { name: 'respond_to_user', arguments: { message: 'All written' } }
  const play = inOrder(
    { calls: [say, write('a'), write(1), write('b')] },
    { calls: [write('c'), { name: 'list_directory', arguments: { path: 'd' } }, say] },
  )
  const { run, requests } = await assistant(play, { tools })
  expect(await run('Write')).toMatchObject({ status: 'completed', message: 'All written' })
  expect(done).toEqual(['write_user_file a', 'write_user_file b', 'write_user_file c', 'list_directory d'])
  const told = requests.at(-1)?.messages.filter(({ role }) => role === 'tool')
  expect(told?.map(({ content }) => String(content).slice(0, 12))).toEqual([
    'NOT FINISHED',
    'Done: a',
    'Tool error: ',
    'Done: b',
  ])
})

const families = ['gemma', 'qwen', 'mistral']

test.each(families)('a run of %s can end at any moment, and the next one works', async (family) => {
  const { done, tools } = notingTools()
  /** Ends the run from within, where a test asks for it. */
  const moment: { stop: () => unknown } = { stop: () => undefined }
  const stopping = defineTool({
    name: 'run_command',
    input: z.object({}),
    touches: nothing,
    acts: harmless,
    brings: 'nothing',
    run: async (_, { signal }: ToolContext) => {
      moment.stop()
      await new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
      return ''
    },
  })
  const { run, send, terminate, approval, statuses, requests } = await assistant(
    async ({ last }) => {
      if (last === 'while it thinks') {
        moment.stop()
        return { says: 'Late', delayMs: 60_000 }
      }
      if (last === 'while a tool works')
        return {
          calls: [call('list_directory', { path: 'x' }), call('run_command')].flatMap(
            ({ calls = [] }) => calls,
          ),
        }
      if (last === 'while it asks') return call('delete_path', { path: 'x' })
      if (last === 'when the server fails') return { fails: { status: 500, message: 'Compute error.' } }
      return answer('Fine')
    },
    { tools: [...tools, stopping], family },
  )
  for (const [goal, requestId] of [
    ['while it thinks', 'run-1'],
    ['while a tool works', 'run-3'],
    ['while it asks', 'run-5'],
  ] as const) {
    const cancel = () => send({ type: 'cancel', requestId })
    moment.stop = cancel
    const end = run(goal)
    if (goal === 'while it asks') {
      await approval()
      await cancel()
    }
    await end
    await expect.poll(() => statuses(requestId).at(-1)).toMatchObject({ status: 'canceled' })
    expect([goal, await run('Go on')]).toMatchObject([goal, { status: 'completed', message: 'Fine' }])
  }
  expect(await run('when the server fails')).toMatchObject({
    status: 'failed',
    errorCode: 'EXECUTION_FAILED',
  })
  expect(await run('Go on')).toMatchObject({ status: 'completed' })
  expect(done).toEqual(['list_directory x'])
  // Nobody hears of a run after its end.
  for (const id of ['run-1', 'run-3', 'run-5', 'run-7'])
    expect(statuses(id).filter(({ status }) => /canceled|failed|completed/.test(status))).toHaveLength(1)

  moment.stop = () => undefined
  const last = run('while a tool works')
  await expect.poll(() => statuses('run-9').map(({ toolName }) => toolName)).toContain('run_command')
  await terminate()
  await last
  expect(requests.length).toBeGreaterThan(0)
})
