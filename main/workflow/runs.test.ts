import { setImmediate } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AiHistorySession } from '#shared/ai-history'
import { startSession } from './index.ts'
import {
  acted,
  begins,
  channel,
  clock,
  endWorkflow,
  forks,
  leaveOut,
  loseExtensions,
  prepareWorkflow,
  report,
  say,
  sent,
  sessions,
  statuses,
  told,
  toldOf,
  until,
  useTool,
} from './testing/index.ts'

beforeEach(prepareWorkflow)
afterEach(endWorkflow)

test('a table comes with an answer that does not name it', async () => {
  await begins('a')
  const table = { id: 's1', kind: 'observed', label: 'Rows', text: '| Li |', createdAt: 0 } as const
  useTool('a', 'analyze_table', { contentItems: [table] })
  useTool('a', 'respond_to_user', { consumedContentIds: ['s1'] })
  const steps = toldOf('steps') as { changed: readonly unknown[] }[]
  expect(steps.at(-1)?.changed).toMatchObject([{ producedContent: '| Li |' }])
})

test('steps never seem older than their question, which a window asked by the time of day', async () => {
  // As when the computer has slept, or was set, since this process started.
  const asked = clock.now() + 3_600_000
  vi.spyOn(Date, 'now').mockReturnValue(asked)
  await begins('a')
  useTool('a', 'list_directory')
  expect(toldOf('active-session')).toMatchObject([{ startedAt: asked }])
  expect(toldOf('steps').at(-1)).toMatchObject({ changed: [{ timestamp: asked }] })
  expect(toldOf('status').at(-1)).toMatchObject({ timestamp: asked })
})

test('a step that the person did not allow is kept as such', async () => {
  await begins('a')
  useTool('a', 'run_command', { isFailed: true, isDeclined: true })
  useTool('a', 'run_command', { isFailed: true })
  const steps = toldOf('steps') as { changed: readonly unknown[] }[]
  const ends = steps.flatMap(({ changed }) => changed).filter((step) => Object(step).status !== 'running')
  expect(ends).toMatchObject([{ status: 'declined' }, { status: 'failed' }])
})

test('whoever thinks again after a step is told of, and only once', async () => {
  await begins('a')
  report('a', {})
  report('a', {})
  useTool('a', 'list_directory')
  report('a', {})
  report('a', {})
  expect(statuses().slice(-4)).toEqual(['thinking', 'executing-start', 'executing-complete', 'thinking'])
})

test('only a run that comes to its end tells that it has left something out: one that fails can be tried again anyway', async () => {
  for (const [id, status] of [
    ['a', 'completed'],
    ['b', 'failed'],
  ] as const) {
    await begins(id)
    leaveOut()
    report(id, { status })
  }
  const ends = told.flatMap(([, end]) => (/completed|failed/.test(`${end.status}`) ? end.hasLeftOut : []))
  expect(ends).toEqual([true, undefined])
})

test('a goal gets its answer, and is kept with all its steps', async () => {
  const selectedSkillIds = ['tidy']
  await begins('a', {
    displayGoal: 'List my files',
    goal: 'List my files\n\nAttached: x',
    selectedSkillIds,
  })
  // Another window may have to ask for it once more.
  expect(toldOf('active-session')).toMatchObject([
    { isRunning: true, goal: 'List my files', selectedSkillIds },
  ])
  report('a', { message: 'I should look' })
  useTool('a', 'list_directory', { producedContentId: 's1', producedContent: 'x.txt' })
  // Should the application end now, the next run has to know of this one.
  const modelTrace = [{ content: 'List my files\n\nAttached: x' }, { role: 'assistant' }]
  expect([...sessions.values()]).toMatchObject([
    { isComplete: false, title: 'List my files', metadata: { modelTrace } },
  ])
  useTool('a', 'list_directory')
  say({
    type: 'event',
    event: { type: 'trace', requestId: 'a', messages: [{ role: 'user', content: 'List' }] },
  })
  report('a', { status: 'completed', message: 'There is x.txt.' })
  // The windows put the list together from what has changed.
  const steps = toldOf('steps') as { count: number; changed: { index: number }[] }[]
  expect(steps.map(({ count, changed }) => [count, changed.map(({ index }) => index)])).toEqual([
    [1, [0]],
    [1, [0]],
    [2, [1]],
    [2, [1]],
  ])
  expect(steps[1]?.changed).toMatchObject([{ thinking: 'I should look', status: 'success' }])
  await until(() => [...sessions.values()][0]?.isComplete).toBe(true)
  expect([...sessions.values()]).toMatchObject([
    {
      messages: [{ content: 'List my files' }, { role: 'assistant', content: 'There is x.txt.' }],
      metadata: { workflowAgentGoal: 'List my files\n\nAttached: x', workflowSteps: [{}, {}] },
    },
  ])
  expect(toldOf('active-session').at(-1)).toMatchObject({
    isRunning: false,
    sessionId: [...sessions.keys()][0],
  })
})

test('an answer about Norvanta leads to what can be done, unless the run did more than answer', async () => {
  const link = '[Start](norvanta-help:action/start-dictation)'
  const goal = 'How do I dictate?'
  expect(await begins('a', { goal })).toMatchObject({ knowledgePrompt: 'Press it.' })
  useTool('a', 'respond_to_user')
  report('a', { status: 'completed', message: 'Press it.' })
  expect(toldOf('status').at(-1)).toMatchObject({ message: `Press it.\n\n${link}` })
  await begins('b', { goal })
  useTool('b', 'list_directory')
  report('b', { status: 'completed', message: 'Press it.' })
  expect(toldOf('status').at(-1)).toMatchObject({ message: 'Press it.' })
})

test.each([
  ['about a file', { attachments: [{ kind: 'file', name: 'a.txt', path: '/a.txt' }] }],
  ['about a selected text', { displayContext: { source: 'highlighted', text: 'How to dictate a letter' } }],
  ['with a pasted text', { pastedTexts: ['dictate'] }],
  ['of another program', { agentMode: 'model' }],
] as const)('a question %s gets no help article', async (_whose, request) => {
  const run = await begins('a', { goal: 'How do I dictate?', ...request })
  expect(run).not.toHaveProperty('knowledgePrompt')
})

test('a run goes without skills and connectors that cannot be read', async () => {
  loseExtensions()
  expect(await begins('a')).toMatchObject({ requestId: 'a' })
})

test('what people do with a conversation while its run goes on stays done', async () => {
  await begins('a')
  useTool('a', 'list_directory')
  const [stored] = sessions.values()
  if (!stored) throw new Error('Nothing was kept')
  sessions.set(stored.id, { ...stored, title: 'My letters', favorite: true })
  report('a', { status: 'completed', message: 'Done.' })
  await until(() => [...sessions.values()]).toMatchObject([
    { title: 'My letters', favorite: true, isComplete: true },
  ])
  await begins('b')
  useTool('b', 'list_directory')
  expect(sessions.size).toBe(2)
  sessions.clear()
  report('b', { status: 'completed', message: 'Done.' })
  await begins('c')
  expect(sessions.size).toBe(0)
})

test.each([
  ['after its run', false],
  ['while the next run is at work in it', true],
])('a conversation that is deleted %s never comes back', async (_when, isAtWork) => {
  const finish = async (id: string) => {
    for (const status of ['executing-start', 'executing-complete'] as const)
      report(id, { status, toolName: 'list_directory' })
    const messages = [{ type: 'human', data: { content: `Do ${id}` } }] as const
    say({ type: 'event', event: { type: 'conversation', requestId: id, messages } })
    report(id, { status: 'completed', message: 'Done.' })
    await setImmediate()
  }
  await begins('a')
  await finish('a')
  const [deleted = ''] = sessions.keys()
  const goesOn = { continuation: true, continueFromSessionId: deleted }
  if (isAtWork) await begins('b', goesOn)
  sessions.clear()
  await channel.forgetConversations([deleted])
  if (isAtWork) await finish('b')
  expect(sessions.size).toBe(0)

  const next = await begins('c', goesOn)
  expect(next?.conversation.messages).toEqual([])
  await finish('c')
  expect([...sessions.values()]).toMatchObject([{ messages: [{ content: 'Do c' }, {}] }])
  expect(sessions.has(deleted)).toBe(false)
})

test('a run that is stopped ends at once, and what arrives late changes nothing', async () => {
  await begins('a')
  useTool('a', 'write_user_file')
  say({ type: 'call', callbackId: '1', call: { name: 'type-text', args: ['Dear Ada'] } })
  await until(() => acted.length).toBe(1)
  const stopped = channel.terminateProcess({ stoppedByUser: true })
  expect(acted[0]?.[1].aborted).toBe(true)
  expect(toldOf('status').at(-1)).toMatchObject({ status: 'terminated', stoppedByUser: true })
  const before = told.length
  report('a', { status: 'completed', message: 'Done' })
  say({ type: 'event', event: { type: 'question', question: { requestId: 'q', fields: [], timestamp: 0 } } })
  expect(told.length).toBe(before)

  // The next run waits for the end of this one's worker, and hears what that had to say.
  channel.start({ requestId: 'b', goal: 'Go on', continuation: true })
  say({ type: 'call', callbackId: '2', call: { name: 'type-text', args: ['Yours, Bob'] } })
  expect(acted[1]?.[1].aborted, 'it would be typed for the next one').toBe(true)
  const messages = [{ type: 'human', data: { content: 'Do a' } }] as const
  say({ type: 'event', event: { type: 'conversation', requestId: 'a', messages } })
  const trace = [
    { role: 'user', content: 'Do a' },
    { role: 'assistant', content: 'For the model alone.' },
  ] as const
  say({ type: 'event', event: { type: 'trace', requestId: 'a', messages: trace } })
  expect(forks.processes).toHaveLength(1)
  report('', { status: 'terminated' })
  forks.latest().emit('exit', 0)
  await stopped
  await until(() => forks.processes.length).toBe(2)
  say({ type: 'ready' })
  await until(() => sent('initialize').length).toBe(2)
  report('', { status: 'idle' })
  await until(() => sent('start').length).toBe(2)
  expect(sent('start')[1]?.run.conversation.messages).toEqual(messages)
  expect([...sessions.values()]).toMatchObject([
    { isComplete: false, messages: [{}, { content: 'Stopped.' }] },
  ])
})

test('the next person sees nothing of a run, which is kept all the same', async () => {
  await begins('a', { displayGoal: 'Write to Ada' })
  useTool('a', 'write_user_file')
  const ended = channel.endSession()
  expect([channel.steps, channel.lastGoal, channel.state.steps]).toEqual([[], undefined, []])
  say({
    type: 'event',
    event: { type: 'trace', requestId: 'a', messages: [{ role: 'user', content: 'Write to Ada, please' }] },
  })
  forks.latest().emit('exit', 0)
  await ended
  await until(() => [...sessions.values()][0]?.metadata.modelTrace).toMatchObject([{ role: 'user' }])
  const next = await begins('b', { continuation: true })
  expect(next?.conversation.messages).toEqual([])
})

test('an approval counts once, and only for what it was given', async () => {
  await begins('a')
  const ask = (requestId: string) =>
    say({
      type: 'event',
      event: {
        type: 'tool-approval',
        approval: { requestId, actionRequests: [], reviewConfigs: [], timestamp: 0 },
      },
    })
  ask('one')
  const approve = { requestId: 'one', decisions: [{ type: 'approve' }] } as const
  for (let click = 0; click < 2; click++) channel.provideToolDecision(approve)
  ask('two')
  channel.provideToolDecision(approve)
  expect(sent('decide-tools')).toHaveLength(1)
  expect(channel.state.toolApproval).toMatchObject({ requestId: 'two' })

  const question = { requestId: 'q', fields: [], timestamp: 0 }
  say({ type: 'event', event: { type: 'question', question } })
  channel.provideUserInput({ requestId: 'old', answers: {} })
  expect(channel.state.question).toEqual(question)
  channel.provideUserInput({ requestId: 'q', answers: { name: 'Ada' } })
  expect([channel.state.question, sent('answer-question')]).toMatchObject([
    null,
    [{ answer: { requestId: 'q' } }],
  ])
})

test('one run at a time: a second one is refused, but may take the place of one that waits', async () => {
  channel.start({ requestId: 'a', goal: 'a' })
  const run = begins('b')
  await run
  expect(toldOf('status')).toContainEqual(expect.objectContaining({ requestId: 'a', status: 'canceled' }))
  channel.start({ requestId: 'c', goal: 'c' })
  expect(toldOf('error')).toMatchObject([{ requestId: 'c', errorCode: 'CANCELED' }])
  expect(toldOf('status').at(-1)).toMatchObject({ requestId: 'b', status: 'planning' })
  report('b', { status: 'completed', message: 'Done' })
  expect(statuses().at(-1)).toBe('completed')
})

test('a kept run goes on after a restart, and a second try forgets the first', async () => {
  const session = startSession({ requestId: 'old', goal: 'Find the letter' }, {})
  if (!session) throw new Error('No session')
  const kept = {
    ...session,
    metadata: {
      ...session.metadata,
      modelTrace: [{ role: 'user', content: 'Find the letter' }],
      workflowSteps: [
        {
          id: 'step_1',
          title: 'Searching',
          status: 'running',
          producedContentId: 'g1',
          producedContent: 'Dear',
        },
      ],
    },
  } as const
  sessions.set(session.id, kept as unknown as AiHistorySession)
  const run = await begins('a', { continuation: true, continueFromSessionId: session.id })
  expect(run?.conversation).toMatchObject({
    messages: [{ data: { content: 'Find the letter' } }],
    contentItems: [{ id: 'g1', text: 'Dear', label: 'Restored: g1' }],
  })
  expect(toldOf('steps')[0]).toMatchObject({ changed: [{ status: 'failed', restored: true }] })
  useTool('a', 'read_user_file')
  say({ type: 'event', event: { type: 'conversation', requestId: 'a', messages: [] } })
  report('a', { status: 'failed', errorCode: 'CONTEXT_LIMIT_EXCEEDED', message: 'Too long' })
  const again = await begins('b', { continuation: true, retry: true })
  expect(again?.conversation.messages).toEqual(run?.conversation.messages)
  expect(again?.conversation.conversationId).not.toBe(run?.conversation.conversationId)
  expect([...sessions.keys()]).toEqual([session.id])

  report('b', { status: 'completed', message: 'Found' })
  const other = await begins('c', { continuation: true, continueFromSessionId: 'gone' })
  expect(other?.conversation.messages).toEqual([])
})
