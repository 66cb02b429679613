import { existsSync, mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { resolveRunToolAllowList } from '#shared/automation'
import { removeFolder } from '#shared/lib/testing'
import { offeredTools } from '../../../main/workflowWorker/offered-tools.ts'
import { answer, call, playedAssistants } from '../testing/played-assistant.ts'

const assistant = playedAssistants()

const weather = {
  name: 'get_weather',
  description: 'Tells the weather of a town.',
  parameters: { type: 'object', properties: { town: { type: 'string' } }, required: ['town'] },
}
const modelTools = { allowedBuiltInTools: resolveRunToolAllowList('model') ?? [] }

test('a program leads the conversation, and makes the calls of its own tools, several at a time', async () => {
  const { run, send, events, requests } = await assistant(
    ({ last }) =>
      last === 'Which town is warmer?'
        ? { calls: ['Bern', 'Rome'].map((town) => ({ name: 'get_weather', arguments: { town } })) }
        : { says: 'Rome, as respond_to_user says.' },
    { tools: offeredTools },
  )
  const done = run('Which town is warmer?', {
    agentMode: 'model',
    modelSystemPrompt: 'You know towns.',
    outputContract: 'One sentence',
    callerConversation: [
      { role: 'user', content: 'Hello' },
      { role: 'assistant', content: 'Good day' },
      { role: 'user', content: 'Which town is warmer?' },
    ],
    clientToolDefinitions: [weather],
    sampling: { temperature: 1.5 },
    ...modelTools,
  })
  await vi.waitUntil(() => events('client-tool-calls').length === 2)
  const calls = events('client-tool-calls').flatMap(({ calls }) => calls)
  expect(calls.map(({ arguments: args }) => args)).toEqual([{ town: 'Bern' }, { town: 'Rome' }])
  const [bern = '', rome = ''] = calls.map(({ id }) => id)
  await send({ type: 'tool-results', results: [{ id: rome, result: { degrees: 30 } }] })
  await send({ type: 'tool-results', results: [{ id: bern, error: 'No such town' }] })
  expect(await done).toMatchObject({ status: 'completed', message: 'Rome, as respond_to_user says.' })
  const { messages = [], tools = [] } = requests.at(-1) ?? {}
  expect(messages.map(({ content }) => content)).toEqual([
    expect.stringMatching(/^You know towns\.[\s\S]*tools of its own[\s\S]*exactly:\nOne sentence$/),
    'Hello',
    'Good day',
    'Which town is warmer?',
    '',
    'The get_weather tool failed: No such town',
    '{"degrees":30}',
  ])
  expect(tools.map((tool) => tool.function.name).sort()).toEqual(
    [...modelTools.allowedBuiltInTools, 'get_weather'].sort(),
  )
})

test.each([
  ['is held to', 'How warm is it?', true],
  ['only reads of', `How warm is it?${' '.repeat(100_000)}`, false],
])('the model %s the schema of an answer when it needs no tools', async (_how, content, isHeld) => {
  const { run, requests } = await assistant(() => ({ says: '{"degrees":30}' }), { tools: offeredTools })
  const answerSchema = { type: 'object', properties: { degrees: { type: 'integer' } } }
  const done = await run('How warm is it?', {
    agentMode: 'model',
    callerConversation: [{ role: 'user', content }],
    outputContract: 'JSON',
    answerSchema,
    ...modelTools,
  })
  expect(done).toMatchObject({ status: 'completed', message: '{"degrees":30}' })
  const format = { type: 'json_schema', json_schema: { name: 'answer', schema: answerSchema } }
  const { tools = [], response_format: wanted } = requests.at(-1) ?? {}
  expect([tools.length > 0, wanted]).toEqual([!isHeld, isHeld ? format : undefined])
})

test('a run has only the tools that it may use, also within its plans', async () => {
  const allowed = ['respond_to_user', 'run_ui_steps'] as const
  const pressed = vi.fn(() => true)
  const rules = [
    call('keyboard_shortcut', { keys: ['a'] }),
    call('run_ui_steps', { steps: [{ tool: 'keyboard_shortcut', args: { keys: ['a'] } }] }),
    answer('Nothing'),
  ]
  const { run, requests } = await assistant(() => rules.shift() ?? answer('?'), {
    tools: offeredTools,
    host: { 'press-keys': pressed, 'get-app-in-front': () => null, 'read-screen': () => null },
  })
  await run('Press a', {
    allowedBuiltInTools: allowed,
    callerInstructions: 'Be brief',
    outputContract: 'A word',
  })
  expect(requests[0]?.tools?.map((tool) => tool.function.name).sort()).toEqual([...allowed])
  expect(requests[0]?.messages.at(-1)?.content).toMatch(/^Press a\n\nBe brief\n\n## OUTPUT[\s\S]*A word$/)
  expect(pressed).not.toHaveBeenCalled()
})

test('a run that is ended takes its command along, and the next one finds a free worker', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'norvanta-cancel-'))
  const [begun, left] = [join(folder, 'begun'), join(folder, 'left')]
  const command = `touch "${begun}"; sleep 1; touch "${left}"`
  const { run, send, statuses, approval } = await assistant(
    ({ last }) => (last === 'Wait' ? call('run_command', { command }) : answer('Here')),
    { tools: offeredTools },
  )
  const stopped = run('Wait')
  const { requestId } = await approval()
  await send({ type: 'decide-tools', decisions: { requestId, decisions: [{ type: 'approve' }] } })
  await vi.waitUntil(() => existsSync(begun))
  await send({ type: 'cancel', requestId: 'run-1' })
  await stopped
  expect(statuses('run-1').at(-1)?.status).toBe('canceled')
  expect(await run('Hello')).toMatchObject({ status: 'completed', message: 'Here' })
  await setTimeout(1100)
  expect(existsSync(left)).toBe(false)
  removeFolder(folder)
})
