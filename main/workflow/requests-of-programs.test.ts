import { setImmediate } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { forgetListeners, sendFromPage } from '#main/shell/testing'
import { registerWorkflowRequests } from './index.ts'
import type { WorkflowEvent } from './run/index.ts'
import {
  acted,
  begins,
  channel,
  endWorkflow,
  engine,
  forks,
  noteAnswer,
  prepareWorkflow,
  report,
  say,
  sent,
  sessions,
  statuses,
  toldOf,
  until,
  useTool,
} from './testing/index.ts'

beforeEach(prepareWorkflow)
afterEach(endWorkflow)

const hasBegun = (id: string) => until(() => sent('start').at(-1)?.run.requestId).toBe(id)

test('a single run ends with all that it does, and the same worker takes the next one', async () => {
  await begins('a')
  say({ type: 'call', callbackId: '1', call: { name: 'type-text', args: ['Dear Ada'] } })
  await until(() => acted.length).toBe(1)
  const ended = channel.endRun('a')
  expect(acted[0]?.[1].aborted).toBe(true)
  expect(toldOf('error').at(-1)).toMatchObject({ status: 'failed', errorCode: 'CANCELED', requestId: 'a' })

  void channel.start({ requestId: 'b', goal: 'Next' })
  await setImmediate()
  // Its command may still be at work.
  expect(sent('start')).toHaveLength(1)
  report('a', { status: 'canceled' })
  await ended
  await hasBegun('b')
  expect([forks.processes.length, sent('terminate').length]).toEqual([1, 0])
  await channel.endRun('a')
  expect(statuses().at(-1)).toBe('planning')
})

test('whoever asked for a run gets its record, also when it never began', async () => {
  await begins('a')
  const refused = channel.start({ requestId: 'b', goal: 'Too much' })
  expect(await refused).toMatchObject({ requestId: 'b', hasBegun: false, end: { errorCode: 'CANCELED' } })
  report('a', { status: 'completed', message: 'Done' })
  const done = channel.start({ requestId: 'c', goal: 'Count' })
  await hasBegun('c')
  useTool('c', 'list_directory')
  const trace = [{ role: 'user', content: 'Count' }] as const
  say({ type: 'event', event: { type: 'trace', requestId: 'c', messages: trace } })
  report('c', { status: 'completed', message: '3' })
  expect(await done).toMatchObject({
    requestId: 'c',
    end: { status: 'completed', message: '3' },
    steps: [{ toolName: 'list_directory' }],
    trace,
  })
})

test('a run goes on when whoever follows it fails, and when nobody has to be waited for any more', async () => {
  await begins('a')
  report('a', { status: 'completed', message: '' })
  const heard: WorkflowEvent[] = []
  const done = channel.start(
    { requestId: 'b', goal: 'Ask' },
    {
      onToolCalls: () => undefined,
      onEvent: (event) => {
        heard.push(event)
        if (event.channel !== 'workflow-question') throw new Error('Broken')
        channel.provideUserInput({ requestId: 'q', answers: { name: 'Ada' } })
      },
    },
  )
  await hasBegun('b')
  say({ type: 'event', event: { type: 'question', question: { requestId: 'q', fields: [], timestamp: 0 } } })
  expect(sent('answer-question')).toHaveLength(1)
  report('b', { status: 'waitingForUser' })
  expect(statuses()).not.toContain('waitingForUser')
  report('b', { status: 'completed', message: 'Ada' })
  expect((await done).end.status).toBe('completed')
  expect(heard.every(({ runId }) => runId === 'b')).toBe(true)
})

test('only who answers in a window of ours was pressing keys for that', async () => {
  forgetListeners()
  const workflow = { workflowChannel: channel, workflowEngine: engine }
  registerWorkflowRequests({ ...workflow, returnFromPanel: async () => undefined } as never)
  await begins('a')
  const ask = (requestId: string) => {
    say({ type: 'event', event: { type: 'question', question: { requestId, fields: [], timestamp: 0 } } })
    return { requestId, answers: {} }
  }
  channel.provideUserInput(ask('one'))
  expect(noteAnswer).not.toHaveBeenCalled()
  sendFromPage('workflow-answer-question', [ask('two')])
  expect([noteAnswer.mock.calls.length, sent('answer-question').length]).toEqual([1, 2])
})

test('a program that only wants answers of the model leaves no trace in the conversation of the person', async () => {
  await begins('a')
  const messages = [{ type: 'human', data: { content: 'Do a' } }] as const
  say({ type: 'event', event: { type: 'conversation', requestId: 'a', messages } })
  report('a', { status: 'completed', message: 'Done' })
  await until(() => sessions.size).toBe(1)
  const before = statuses().length

  const calls: unknown[] = []
  const done = channel.start(
    { requestId: 'm', goal: 'Hello', agentMode: 'model', conversation: [{ role: 'user', content: 'Hello' }] },
    { onEvent: () => undefined, onToolCalls: (called) => calls.push(...called) },
  )
  await hasBegun('m')
  expect([toldOf('occupied'), channel.state]).toMatchObject([[true], { isOccupied: true, status: null }])
  const call = { id: 't', name: 'look_up', arguments: {} }
  say({ type: 'event', event: { type: 'client-tool-calls', calls: [call] } })
  expect(calls).toEqual([call])
  const results = [{ id: 't', result: 1 }]
  channel.provideToolResults('m', [...results, { id: 'unknown' }])
  channel.provideToolResults('m', results)
  expect(sent('tool-results')).toEqual([{ type: 'tool-results', results }])
  report('m', { status: 'completed', message: 'Hi' })
  await done
  expect([statuses().length, sessions.size, toldOf('occupied').at(-1)]).toEqual([before, 1, false])

  const next = await begins('b', { continuation: true })
  expect(next?.conversation.messages).toEqual(messages)
})

test('every run keeps to what the person has set, and stays in the project of its conversation', async () => {
  const first = await begins('a', { projectId: 'garden' })
  expect(first).toMatchObject({ disableButtonNames: ['Buy'], projectId: 'garden' })
  report('a', { status: 'completed', message: 'Done' })
  await until(() => sessions.size).toBe(1)
  expect(await begins('b', { continuation: true })).toMatchObject({ projectId: 'garden' })
  report('b', { status: 'completed', message: 'Done' })
  expect((await begins('c'))?.projectId).toBeUndefined()
  report('c', { status: 'completed', message: 'Done' })

  // Nothing is kept of a run that ends before it has done anything.
  await begins('d', { projectId: 'garden' })
  report('d', { status: 'failed', errorCode: 'EXECUTION_FAILED', message: 'Too long' })
  const count = sessions.size
  expect(await begins('e', { continuation: true })).toMatchObject({ projectId: 'garden' })
  report('e', { status: 'completed', message: 'Done' })
  await until(() => sessions.size).toBe(count + 1)
  expect([...sessions.values()].at(-1)?.metadata.projectId).toBe('garden')
})
