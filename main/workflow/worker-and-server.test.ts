import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  begins,
  changeRules,
  changeSettings,
  channel,
  clock,
  endpoint,
  endWorkflow,
  engine,
  forks,
  keepReady,
  loseServer,
  memoryModes,
  prepareWorkflow,
  report,
  say,
  sent,
  slotFolder,
  statuses,
  tellCrashBy,
  toldOf,
  until,
  useTool,
} from './testing/index.ts'

beforeEach(prepareWorkflow)
afterEach(endWorkflow)

test('what the model server has put aside goes with deleted conversations, and all of it with the person', async () => {
  for (const name of ['agent-slot.bin', 'conv-1.bin', 'prefix-1.bin'])
    writeFileSync(join(slotFolder, name), '')
  await begins('a')
  await engine.forgetConversations()
  expect([readdirSync(slotFolder), sent('forget-conversations').length]).toEqual([['prefix-1.bin'], 1])
  const ended = channel.endSession()
  forks.latest().emit('exit', 0)
  await ended
  expect(readdirSync(slotFolder)).toEqual([])
})

test('a worker that is lost, or hangs when it is told to end, holds nobody up', async () => {
  await begins('a')
  useTool('a', 'delete_path')
  report('a', { status: 'executing-start', toolName: 'run_command' })
  const command = spawn('sleep', ['1000'], { detached: true })
  const commandEnded = once(command, 'exit')
  say({ type: 'program', pid: command.pid ?? 0, isRunning: true })
  const copy = join(slotFolder, '.copy.tmp')
  writeFileSync(copy, 'Half a fi')
  say({ type: 'unfinished', path: copy, isThere: true })
  forks.latest().emit('exit', 1)
  await commandEnded
  await vi.waitFor(() => expect(existsSync(copy)).toBe(false))
  expect(toldOf('error')).toMatchObject([
    { errorCode: 'EXECUTION_FAILED', message: 'Unexpected failure. Please try again.' },
  ])
  expect(toldOf('steps').at(-1)).toMatchObject({ changed: [{ index: 1, status: 'failed' }] })
  const next = await begins('b', { continuation: true })
  // Nobody has told what was said, but what was asked and done is known.
  expect(next?.conversation.messages).toMatchObject([
    { type: 'human', data: { content: 'Do a' } },
    {
      type: 'ai',
      data: {
        content: expect.stringContaining('delete_path: success, {"path":"/a"}\nrun_command: failed'),
      },
    },
  ])
  void channel.terminateProcess({ stoppedByUser: true })
  await clock.pass(3000)
  expect(forks.latest().killed).toBe(1)
  await begins('c')
})

test('what organizations forbid is known before a run begins, and a change of it at once', async () => {
  const rule = { ruleType: 'Block', appOrDomainName: 'Mail' }
  changeRules(rule)
  await begins('a')
  const told = () => sent('automation-rules').at(-1)?.rules
  expect([sent('initialize')[0]?.settings.automationRules, told()]).toEqual([[rule], [rule]])
  changeRules()
  expect(told()).toEqual([])
})

test('a run that can’t begin is told to the crash reporter, without the names of files', async () => {
  channel.start({ requestId: 'a', goal: 'a' })
  await until(() => forks.processes.length).toBe(1)
  say({ type: 'ready' })
  await until(() => sent('initialize').length).toBe(1)
  report('', { status: 'failed', message: 'No memory for "/home/ada/owl.gguf"' })
  await until(() => toldOf('error')).toMatchObject([{ errorCode: 'MODEL_LOAD_FAILED' }])
  expect(vi.mocked(console.error).mock.calls).toContainEqual([
    expect.anything(),
    '[WorkflowChannel] Workflow error: MODEL_LOAD_FAILED',
    { message: 'No memory for …', requestId: 'a' },
  ])
})

test('a model server that is lost ends the run, and the next one starts it again', async () => {
  await begins('a')
  loseServer()
  report('a', { status: 'failed', errorCode: 'EXECUTION_FAILED', message: 'fetch failed' })
  await until(() => toldOf('error')).toMatchObject([{ errorCode: 'SERVER_LOST' }])
  forks.latest().emit('exit', 0)
  const run = await begins('b')
  expect(run).toBeDefined()
  expect(sent('initialize').at(-1)?.settings.llamaEndpoint.port).toBe(2)

  // Lost while nobody needed it: the assistant only has to know where the new one is.
  report('b', { status: 'completed', message: '' })
  loseServer()
  await begins('c')
  expect([forks.processes.length, sent('endpoint')]).toMatchObject([
    2,
    [{ endpoint: { llamaEndpoint: { port: 3 } } }],
  ])
})

test('a long conversation keeps its room after a stop, and a new one begins with the usual', async () => {
  await begins('a')
  say({ type: 'call', callbackId: 'more', call: { name: 'expand-context', args: ['a'] } })
  await until(() => sent('answer-call')).toMatchObject([
    { callbackId: 'more', answer: { result: { expanded: true } } },
  ])
  void channel.terminateProcess({ stoppedByUser: true })
  forks.latest().emit('exit', 0)
  await begins('b', { continuation: true })
  expect(memoryModes).toEqual(['standard', 'long'])
  report('b', { status: 'completed', message: 'Done' })
  await begins('c')
  expect(memoryModes).toEqual(['standard', 'long', 'standard'])
})

test('who always wants room for long tasks has the model loaded once', async () => {
  changeSettings({ workflowLongTasks: 'long' })
  await begins('a')
  expect(memoryModes).toEqual(['long'])
})

test('a loss that is told late ends no other run', async () => {
  await begins('a')
  let notice = (_: null) => {}
  const crashNotice = new Promise<null>((resolve) => {
    notice = resolve
  })
  tellCrashBy(crashNotice)
  loseServer()
  report('a', { status: 'failed', errorCode: 'SERVER_LOST', message: '' })
  void channel.terminateProcess({ stoppedByUser: true })
  forks.latest().emit('exit', 0)
  await begins('b')
  notice(null)
  await crashNotice
  report('b', { status: 'completed', message: 'Done' })
  expect([statuses().at(-1), endpoint, sent('terminate').length]).toEqual(['completed', expect.anything(), 1])
})

test('the worker comes with the first warm-up, once', async () => {
  expect(forks.processes).toHaveLength(0)
  void channel.warmUp({ requestId: 'warm' })
  await until(() => forks.processes.length).toBe(1)
  say({ type: 'ready' })
  await until(() => sent('initialize').length).toBe(1)
  report('', { status: 'idle' })
  await until(statuses).toEqual(['initializing', 'idle'])
  await channel.warmUp({ requestId: 'again' })
  expect([statuses().at(-1), sent('initialize').length]).toEqual(['idle', 1])
})

test('a warm-up that somebody ends is no failure, however far it was', async () => {
  for (const isStarted of [false, true]) {
    const warmed = channel.warmUp({ requestId: 'warm' })
    await until(() => forks.processes.length).toBe(isStarted ? 2 : 1)
    if (isStarted) {
      say({ type: 'ready' })
      await until(() => sent('initialize').length).toBe(1)
    }
    const ended = channel.terminateProcess()
    forks.latest().emit('exit', 0)
    await Promise.all([warmed, ended])
    expect([statuses().at(-1), toldOf('error')]).toEqual(['terminated', []])
  }
})

test.each<[string, () => unknown]>([
  ['is done', () => report('a', { status: 'completed', message: 'Done' })],
  ['was stopped', () => channel.terminateProcess({ stoppedByUser: true })],
  ['has lost its worker', () => forks.latest().emit('exit', 1)],
])('ten minutes after a run that %s the memory of the model is given back', async (_end, endRun) => {
  await begins('a')
  await clock.pass(3_600_000)
  expect(endpoint).not.toBeNull()
  void endRun()
  await clock.pass(599_000)
  expect(endpoint).not.toBeNull()
  await clock.pass(1000)
  forks.latest().emit('exit', 0)
  await until(() => endpoint).toBeNull()
  expect(toldOf('status').at(-1)).toMatchObject({ status: 'terminated', terminationReason: 'idle' })
})

test('a model that is to be kept ready stays until the person no longer wants that', async () => {
  keepReady(true)
  await begins('a')
  report('a', { status: 'completed', message: 'Done' })
  await clock.pass(3_600_000)
  expect([endpoint, sent('terminate').length]).toEqual([expect.anything(), 0])
  keepReady(false)
  await clock.pass(600_000)
  forks.latest().emit('exit', 0)
  await until(() => endpoint).toBeNull()
})
