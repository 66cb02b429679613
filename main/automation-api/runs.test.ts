import OpenAI from 'openai'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  begins,
  channel,
  forks,
  report,
  say,
  sent,
  sessions,
  toldOf,
  until,
  useTool,
} from '#main/workflow/testing'
import {
  acceptTerms,
  address,
  allowConnectors,
  api,
  ask,
  begun,
  endApi,
  key,
  prepareApi,
  registeredServers,
} from './testing.ts'

beforeEach(prepareApi)
afterEach(endApi)

/** Gets the worker ready with a run of the person. */
const warm = async () => {
  await begins('own')
  report('own', { status: 'completed', message: 'Ready' })
}

const readAnswer = async (asked: Promise<Response>) => {
  const response = await asked
  return { status: response.status, body: await response.json() }
}

/** Asks the assistant, which is ready by then, for a run, and waits until that begins. */
const startRun = async (body: object, options = {}) => {
  if (sent('start').length === 0) await warm()
  const { length } = sent('start')
  const answer = readAnswer(ask('POST', '/v1/runs', body, options))
  return { id: await begun(length), answer }
}
const runToEnd = async (body: object, options = {}) => {
  const { id, answer } = await startRun(body, options)
  report(id, { status: 'completed', message: 'Done' })
  return answer
}

const isFree = () => vi.waitUntil(async () => !(await (await ask('GET', '/health')).json()).busy)

/** Events of a stream with their data. */
const eventsOf = async (response: Response) =>
  (await response.text())
    .split('\n\n')
    .filter((frame) => frame && !frame.startsWith(':'))
    .map((frame) => {
      const [, event = '', data = ''] = /^(?:event: (.*)\n)?data: (.*)$/.exec(frame) ?? []
      return [event, data === '[DONE]' ? data : JSON.parse(data)] as const
    })

test('a program gets the answer of its run, with what it has asked for', async () => {
  const { id, answer } = await startRun({
    prompt: 'Count my files',
    taskId: 7,
    responseFormat: { type: 'json_object' },
    include: { steps: true },
    blockedControls: ['Send'],
    restrictToWorkspace: true,
  })
  const run = sent('start')[1]?.run
  // These aren't the person's words, whose limits hold all the same.
  expect(run).toMatchObject({
    goal: 'Count my files',
    disableButtonNames: ['Buy'],
    blockedControls: ['Send'],
  })
  expect(run).not.toHaveProperty('displayGoal')
  expect(run?.outputContract).toContain('ONLY a single JSON value')
  expect(sent('folders').at(-1)?.folders).toMatchObject({
    restrictToFolder: true,
    workspaceFolderPath: expect.stringMatching(/automate-http-workspace$/),
  })
  expect(await readAnswer(ask('POST', '/v1/runs', { prompt: 'Another' }))).toMatchObject({
    status: 409,
    body: { error: { type: 'conflict', message: expect.stringContaining('already running') } },
  })
  useTool(id, 'list_directory')
  const message = '```json\n{"files":3}\n```\n\n[Learn more](norvanta-help:article/files)'
  report(id, { status: 'completed', message })
  expect(await answer).toMatchObject({
    status: 200,
    body: { requestId: id, taskId: 7, status: 'completed', answer: '{"files":3}', steps: [{}] },
  })
  await until(() => sessions.size).toBe(2)
})

test('a stream tells of the run from its beginning to its end, and each step when something changes', async () => {
  const response = ask('POST', '/v1/runs', { prompt: 'Look', stream: true })
  await until(() => forks.processes.length).toBe(1)
  say({ type: 'ready' })
  await until(() => sent('initialize').length).toBe(1)
  report('', { status: 'idle' })
  const id = await begun()
  report(id, { status: 'executing-start', toolName: 'list_directory' })
  report(id, { status: 'executing-complete', toolName: 'list_directory' })
  report(id, { status: 'completed', message: 'Nothing' })
  const events = await eventsOf(await response)
  expect(events[0]).toEqual(['run.started', { requestId: id, mode: 'assistant' }])
  expect(events.filter(([name]) => name === 'run.step').map(([, { status }]) => status)).toEqual([
    'running',
    'success',
  ])
  expect(events.at(-1)).toMatchObject(['run.completed', { answer: 'Nothing', status: 'completed' }])
})

test.each<[string, (id: string) => unknown, number, object]>([
  [
    'fails',
    (id) => report(id, { status: 'failed', errorCode: 'CONTEXT_LIMIT_EXCEEDED', message: 'Too long' }),
    422,
    { status: 'failed', error: { message: 'Too long', code: 'CONTEXT_LIMIT_EXCEEDED' } },
  ],
  [
    'is ended by another program',
    async () => {
      expect(await (await ask('POST', '/v1/automate/cancel')).json()).toMatchObject({ mode: 'cancel' })
    },
    422,
    { status: 'failed', errorCode: 'CANCELED' },
  ],
  ['is stopped by the person', () => channel.stopRun(), 422, { status: 'terminated' }],
])('whoever waits hears of a run that %s, and may ask again', async (_how, end, status, body) => {
  const { id, answer } = await startRun({ prompt: 'Go' })
  await end(id)
  report(id, { status: 'canceled' })
  if (sent('terminate').length > 0) forks.latest().emit('exit', 0)
  expect(await answer).toMatchObject({ status, body })
  expect(await (await ask('GET', '/health')).json()).toMatchObject({ busy: false })
})

test('a run ends with the program that asked for it, and with its time', async () => {
  const control = new AbortController()
  const gone = await startRun({ prompt: 'Wait' }, { signal: control.signal })
  control.abort()
  await expect(gone.answer).rejects.toThrow()
  await until(() => sent('cancel')).toEqual([{ type: 'cancel', requestId: gone.id }])
  report(gone.id, { status: 'canceled' })
  await isFree()

  const late = await startRun({ prompt: 'Wait again', timeoutMs: 1000 })
  expect(await late.answer).toMatchObject({
    status: 400,
    body: { error: { message: 'Automate run timed out after 1000ms' } },
  })
})

/** The header that a client adds to a request which it makes again by itself. */
const again = { headers: { 'x-stainless-retry-count': '1' } }

test('a client that repeats a request by itself has it done only once', async () => {
  const body = { prompt: 'Send it' }
  await runToEnd(body)
  const repeated = await ask('POST', '/v1/runs', body, again)
  expect([repeated.status, repeated.headers.get('x-should-retry')]).toEqual([409, 'false'])
  // One that never began may be tried again.
  expect((await runToEnd({ prompt: 'Other' }, again)).status).toBe(200)
})

test('the same request is another one when a program makes it later', async () => {
  const body = { prompt: 'Water the plants' }
  await runToEnd(body)
  const other = await startRun({ prompt: 'Other' })
  const refused = await ask('POST', '/v1/runs', body)
  expect([refused.status, refused.headers.has('x-should-retry')]).toEqual([409, false])
  report(other.id, { status: 'completed', message: 'Done' })
  await other.answer
  expect((await runToEnd(body, again)).status).toBe(200)
})

test.each<[string, () => unknown, object]>([
  [
    'another program',
    () => ask('POST', '/v1/automate/cancel'),
    { errorCode: 'CANCELED', answer: 'Workflow canceled by user' },
  ],
  ['the person', () => channel.stopRun(), { error: { message: 'The run ended with status terminated' } }],
])(
  'a run that %s ends while the assistant gets ready is told as ended, and not begun again',
  async (_who, end, body) => {
    const client = new OpenAI({ baseURL: `${address}/v1`, apiKey: key })
    const asked = client.post('/runs', { body: { prompt: 'Send the letter' } }).then(
      () => null,
      (error: unknown) => error,
    )
    await until(() => forks.processes.length).toBe(1)
    await end()
    forks.latest().emit('exit', 0)
    expect(await asked).toMatchObject({ status: 422, ...('error' in body ? body : {}) })
    expect(forks.processes).toHaveLength(1)
    expect((await (await ask('GET', '/health')).json()).busy).toBe(false)
  },
)

const question = (required: boolean) =>
  ({
    type: 'event',
    event: {
      type: 'question',
      question: { requestId: 'q', timestamp: 0, fields: [{ id: 'name', type: 'text', title: '', required }] },
    },
  }) as const

const approval = (...names: string[]) =>
  ({
    type: 'event',
    event: {
      type: 'tool-approval',
      approval: {
        requestId: 'p',
        timestamp: 0,
        actionRequests: names.map((name) => ({ name, args: {} })),
        reviewConfigs: [],
      },
    },
  }) as const

test('a connector comes with the request, with its secrets kept from the worker, unless the person may have none', async () => {
  const env = { TOKEN: 'secret' }
  const args = ['https://mail.example/mcp']
  const mcpServers = [{ name: 'mail', description: 'Mails', transport: 'stdio', command: 'mail', args, env }]
  const { id, answer } = await startRun({ prompt: 'Read my mails', mcpServers })
  const run = sent('start')[1]?.run
  expect(run?.connectors?.offered).toMatchObject([
    { id: 'automate-inline:mail', requireApproval: false, sites: ['mail.example'] },
  ])
  expect(run?.selectedMcpServerIds).toEqual(['automate-inline:mail'])
  expect(JSON.stringify(run)).not.toContain('secret')
  say({ type: 'call', callbackId: '1', call: { name: 'reach-connector', args: ['automate-inline:mail'] } })
  await until(() => sent('answer-call')).toMatchObject([
    { answer: { success: true, result: { command: 'mail', env, secrets: ['secret'] } } },
  ])
  report(id, { status: 'completed', message: 'None' })
  await answer
  allowConnectors(false)
  expect((await ask('POST', '/v1/runs', { prompt: 'Read my mails', mcpServers })).status).toBe(400)
})

test('questions are answered from the request, and agreed is only to tools that it names', async () => {
  const { id, answer } = await startRun({
    prompt: 'Ask',
    hitlAnswers: { name: 'Ada' },
    builtInTools: { allow: ['*', 'run_command'] },
  })
  say(question(true))
  expect(sent('answer-question')).toMatchObject([{ answer: { answers: { name: 'Ada' } } }])
  say(approval('run_command'))
  expect(sent('decide-tools')).toMatchObject([{ decisions: { decisions: [{ type: 'approve' }] } }])
  say(approval('delete_path'))
  expect([sent('decide-tools').length, toldOf('tool-approval').length]).toEqual([1, 2])
  // The person decides about the rest.
  channel.provideToolDecision({ requestId: 'p', decisions: [{ type: 'reject' }] })
  report(id, { status: 'completed', message: 'Done' })
  expect(await answer).toMatchObject({ status: 200 })

  const unanswered = await startRun({ prompt: 'Ask', hitlAnswers: {} })
  say(question(false))
  expect(sent('answer-question')).toHaveLength(2)
  say(question(true))
  report(unanswered.id, { status: 'canceled' })
  expect(await unanswered.answer).toMatchObject({ status: 422, body: { errorCode: 'CANCELED' } })
})

test('from the first step of a sign-out on runs end, and none begins until somebody is there', async () => {
  const { id, answer } = await startRun({ prompt: 'Write' })
  const isLeft = api.beginSignOut()
  report(id, { status: 'canceled' })
  expect(await answer).toMatchObject({
    status: 400,
    body: { error: { message: 'The user is signing out of Norvanta' } },
  })
  await isLeft
  await api.setUser(null)
  await expect(ask('GET', '/v1/settings')).rejects.toThrow()
  await api.setUser('ada')
  const { answer: last } = await startRun({ prompt: 'Write' })
  last.catch(() => undefined)
})

test('nothing is done for programs while new terms wait for the person', async () => {
  acceptTerms(false)
  expect(await ask('POST', '/v1/runs', { prompt: 'Write' })).toMatchObject({ status: 409 })
  acceptTerms(true)
  const { answer } = await startRun({ prompt: 'Write' })
  answer.catch(() => undefined)
})

test('a program that has gone before its run begins has nothing done', async () => {
  await warm()
  const leaving = new AbortController()
  let find = (_names: string[]) => {}
  registeredServers.mockReturnValueOnce(new Promise((resolve) => (find = resolve)))
  const answer = ask('POST', '/v1/runs', { prompt: 'Write' }, { signal: leaving.signal })
  await until(() => registeredServers.mock.calls.length).toBe(1)
  leaving.abort()
  await expect(answer).rejects.toThrow()
  // The server hears of it by then.
  await ask('GET', '/health')
  find([])
  // The one before may still be on its way out.
  await until(async () => (await readAnswer(ask('POST', '/v1/runs', { prompt: '' }))).status).toBe(400)
  expect(sent('start')).toHaveLength(1)
})

test('a program carries out its own tools, several at a time and one after the other', async () => {
  const clientTools = [{ name: 'look_up', description: 'Looks something up' }]
  const callTool = (...ids: string[]) => {
    const calls = ids.map((callId) => ({ id: callId, name: 'look_up', arguments: {} }))
    for (const call of calls) say({ type: 'event', event: { type: 'client-tool-calls', calls: [call] } })
  }
  const { answer } = await startRun({ prompt: 'Find out', clientTools })
  callTool('a', 'b')
  const { body } = await answer
  expect(body).toMatchObject({ status: 'awaiting_tool_results', toolCalls: [{ id: 'a' }, { id: 'b' }] })
  const path = `/v1/runs/${body.resumeToken}/tool-results`
  expect(await readAnswer(ask('POST', path, {}))).toMatchObject({ status: 400 })
  expect(await (await ask('GET', '/health')).json()).toMatchObject({ busy: true, awaitingToolResults: true })

  // What is still missing is asked for again.
  const partly = await readAnswer(ask('POST', path, { results: [{ id: 'a', result: null }, { id: 'x' }] }))
  expect(partly.body).toMatchObject({ toolCalls: [{ id: 'b' }], resumeToken: body.resumeToken })
  expect(sent('tool-results')).toEqual([{ type: 'tool-results', results: [{ id: 'a', result: null }] }])
  const last = readAnswer(ask('POST', path, { results: [{ id: 'b', error: 'Gone' }] }))
  await until(() => sent('tool-results').length).toBe(2)
  callTool('c')
  expect((await last).body).toMatchObject({ toolCalls: [{ id: 'c' }] })

  // The person may end the run while nobody waits for it.
  channel.stopRun()
  forks.latest().emit('exit', 0)
  await until(() => channel.getRuntimeInfo().activeRequestId).toBeNull()
  await isFree()
  expect((await ask('POST', path, { results: [] })).status).toBe(404)
})

test('the person and other programs agree on what the assistant may do for them', async () => {
  const policy = '/v1/automate/tools/policy'
  const disabled = (catalogue: { data: { name: string; enabledByDefault: { assistant: boolean } }[] }) =>
    catalogue.data.flatMap(({ name, enabledByDefault }) => (enabledByDefault.assistant ? [] : name))
  expect(disabled((await readAnswer(ask('GET', '/v1/automate/tools'))).body)).toEqual([])
  const { body } = await readAnswer(ask('PUT', policy, { deny: ['@destructive', 'type_text'] }))
  expect(disabled(body).sort()).toEqual([
    'delete_path',
    'move_path',
    'run_command',
    'run_skill_script',
    'type_text',
  ])
  expect(body.serverPolicy.deny).toHaveLength(2)
  expect(await readAnswer(ask('PUT', policy, { allow: ['fly'] }))).toMatchObject({
    status: 400,
    body: { error: { message: expect.stringContaining('policy.allow names unknown tools: fly.') } },
  })
  expect((await readAnswer(ask('DELETE', policy))).body.serverPolicy).toBeNull()
})
