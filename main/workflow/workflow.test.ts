import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { BrowserWindow } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeClock, fakeFork } from '#main/shell/testing'
import type { WorkflowWorkerMessage, WorkflowWorkerRequest } from '#main/workflowWorker'
import type { AiHistorySession } from '#shared/ai-history'
import { removeFolder } from '#shared/lib/testing'
import { defaultLocalAppSettings, type LocalAppSettings } from '#shared/settings'
import type { WorkflowStartRequest, WorkflowStatusUpdate } from '#shared/workflow'
import {
  type SharedLlamaServer,
  startSession,
  WorkflowChannel,
  WorkflowEngine,
  WorkflowEvents,
} from './index.ts'

let forks: ReturnType<typeof fakeFork<WorkflowWorkerRequest>>
let clock: FakeClock
let engine: WorkflowEngine
let channel: WorkflowChannel
/** What the panel was told, without the prefix of the channels. */
let told: [string, Record<string, unknown>][]
let sessions: Map<string, AiHistorySession>
let endpoint: { host: string; port: number; apiKey: string } | null
let acted: [string, AbortSignal][]
let releasedServers: number
/** Settles once the system has told how the server ended. */
let crashNotice: Promise<null>
let settings: LocalAppSettings
/** What the server was told of its memory, each time when it was started. */
let memoryModes: string[]
/** The model server puts conversations aside there. */
let slotFolder: string

const until = <Found>(look: () => Found) => expect.poll(look, { interval: 1 })

beforeEach(() => {
  slotFolder = mkdtempSync(join(tmpdir(), 'norvanta-slots-'))
  for (const level of ['log', 'info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  forks = fakeFork()
  clock = new FakeClock()
  told = []
  sessions = new Map()
  endpoint = null
  acted = []
  releasedServers = 0
  crashNotice = Promise.resolve(null)
  settings = defaultLocalAppSettings
  memoryModes = []
  let port = 0
  const start = (memoryMode: string) => {
    memoryModes.push(memoryMode)
    endpoint = { host: '127.0.0.1', port: ++port, apiKey: '' }
  }
  const server = {
    getEndpoint: () => endpoint,
    isAnswering: async () => endpoint !== null,
    holdInteractive: () => () => undefined,
    getPriority: () => 'background' as const,
    waitForCrashInfo: () => crashNotice,
    stop: async () => {
      endpoint = null
    },
  }
  const panelWindow = {
    isDestroyed: () => false,
    webContents: {
      send: (name: string, payload: Record<string, unknown>) =>
        told.push([name.replace('workflow-', ''), payload]),
    },
  } as unknown as BrowserWindow
  engine = new WorkflowEngine({
    models: {
      hasModelCatalog: true,
      whenModelCatalogReady: async () => undefined,
      getPreferredModelName: () => undefined,
      setPreferredModelName: () => undefined,
      getSelectedModel: async () => ({ id: 'owl' }) as never,
    },
    sharedServer: {
      get memoryMode() {
        return memoryModes.at(-1)
      },
      ensureSharedLlamaServer: async ({ memoryMode }: { memoryMode: string }) => {
        if (!endpoint || memoryMode !== memoryModes.at(-1)) start(memoryMode)
        return {
          llamaEndpoint: endpoint,
          modelPath: '/models/owl.gguf',
          modalities: {},
          longModeAvailable: true,
        }
      },
      switchSharedLlamaMemoryMode: async (memoryMode: string) => {
        start(memoryMode)
        return { llamaEndpoint: endpoint }
      },
      canGrowSharedLlamaWindow: () => true,
      growSharedLlamaWindow: async () => {
        start('long')
        return { grew: true, llamaEndpoint: endpoint }
      },
    } as unknown as SharedLlamaServer,
    server,
    fork: forks.fork,
    settings: () => settings,
    cacheDir: '',
    dataFolder: '',
    slotFolder,
    onProgress: (progress) => channel.tellProgress(progress),
    onLoaded: () => undefined,
    onMessage: (message) => channel.receive(message),
    onExit: (exit) => channel.handleExit(exit),
    clock,
  })
  channel = new WorkflowChannel({
    engine,
    events: new WorkflowEvents({ mainWindow: null, panelWindow }),
    server,
    history: {
      ensureLoaded: async () => undefined,
      getSession: (id) => sessions.get(id),
      upsertSession: async (session) => sessions.set(session.id, structuredClone(session)),
      updateSession: async (session) => sessions.has(session.id) && sessions.set(session.id, session),
    },
    startSession: (request) => startSession(request, {}),
    settings: () => settings,
    checkCapability: async () => ({ supported: true }),
    lastUserApp: () => null,
    carryOut: async ({ name }, signal) => {
      acted.push([name, signal])
      return { success: !signal.aborted, error: 'over' }
    },
    releaseServer: () => releasedServers++,
    onRunClosed: () => undefined,
    clock,
  })
})
afterEach(async () => {
  const ended = channel.terminateProcess()
  for (const process of forks.processes) process.emit('exit', 0)
  await ended
  removeFolder(slotFolder)
  vi.restoreAllMocks()
})

const say = (message: WorkflowWorkerMessage) => forks.latest().emit('message', message)
const sent = <Type extends WorkflowWorkerRequest['type']>(type: Type) =>
  forks.processes
    .flatMap(({ received }) => received)
    .filter((request): request is Extract<WorkflowWorkerRequest, { type: Type }> => request.type === type)
const toldOf = (name: string) => told.filter(([channel]) => channel === name).map(([, payload]) => payload)
const statuses = () =>
  told.filter(([name]) => name === 'status' || name === 'error').map(([, { status }]) => status)
const report = (requestId: string, update: Partial<WorkflowStatusUpdate>) =>
  say({ type: 'status', update: { requestId, timestamp: 0, status: 'thinking', ...update } })
const useTool = (requestId: string, toolName: string, result: Partial<WorkflowStatusUpdate> = {}) => {
  report(requestId, { status: 'executing-start', toolName, message: '{"path":"/a"}' })
  report(requestId, { status: 'executing-complete', toolName, ...result })
}

/** Plays the worker until the run of that id has reached it. */
const begins = async (requestId: string, more: Partial<WorkflowStartRequest> = {}) => {
  const workers = forks.processes.length
  channel.start({ requestId, goal: `Do ${requestId}`, ...more })
  await until(
    () => forks.processes.length > workers || sent('start').some(({ run }) => run.requestId === requestId),
  ).toBe(true)
  if (forks.processes.length > workers) {
    say({ type: 'ready' })
    await until(() => sent('initialize').length).toBe(forks.processes.length)
    report('', { status: 'idle' })
  }
  await until(() => sent('start').at(-1)?.run.requestId).toBe(requestId)
  return sent('start').at(-1)?.run
}

test('a table comes with an answer that does not name it', async () => {
  await begins('a')
  const table = { id: 's1', kind: 'observed', label: 'Rows', text: '| Li |', createdAt: 0 } as const
  useTool('a', 'analyze_table', { contentItems: [table] })
  useTool('a', 'respond_to_user', { consumedContentIds: ['s1'] })
  const steps = toldOf('steps') as { changed: readonly unknown[] }[]
  expect(steps.at(-1)?.changed).toMatchObject([{ producedContent: '| Li |' }])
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

test('a goal gets its answer, and is kept with all its steps', async () => {
  await begins('a', { displayGoal: 'List my files', goal: 'List my files\n\nAttached: x' })
  expect(toldOf('active-session')).toMatchObject([{ isRunning: true, goal: 'List my files' }])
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
  forks.latest().emit('exit', 1)
  await commandEnded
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

test('a model server that is lost ends the run, and the next one starts it again', async () => {
  await begins('a')
  endpoint = null
  report('a', { status: 'failed', errorCode: 'EXECUTION_FAILED', message: 'fetch failed' })
  await until(() => toldOf('error')).toMatchObject([{ errorCode: 'SERVER_LOST' }])
  forks.latest().emit('exit', 0)
  const run = await begins('b')
  expect(run).toBeDefined()
  expect(sent('initialize').at(-1)?.settings.llamaEndpoint.port).toBe(2)

  // Lost while nobody needed it: the assistant only has to know where the new one is.
  report('b', { status: 'completed', message: '' })
  endpoint = null
  await begins('c')
  expect([forks.processes.length, sent('endpoint')]).toMatchObject([
    2,
    [{ endpoint: { llamaEndpoint: { port: 3 } } }],
  ])
})

test('a long conversation keeps its room after a stop, and a new one begins with the usual', async () => {
  await begins('a')
  expect(await channel.expandContext('a')).toMatchObject({ expanded: true })
  void channel.terminateProcess({ stoppedByUser: true })
  forks.latest().emit('exit', 0)
  await begins('b', { continuation: true })
  expect(memoryModes).toEqual(['standard', 'long'])
  report('b', { status: 'completed', message: 'Done' })
  await begins('c')
  expect(memoryModes).toEqual(['standard', 'long', 'standard'])
})

test('who always wants room for long tasks has the model loaded once', async () => {
  settings = { ...settings, workflowLongTasks: 'long' }
  await begins('a')
  expect(memoryModes).toEqual(['long'])
})

test('a loss that is told late ends no other run', async () => {
  await begins('a')
  let notice = (_: null) => {}
  crashNotice = new Promise((resolve) => {
    notice = resolve
  })
  endpoint = null
  report('a', { status: 'failed', errorCode: 'SERVER_LOST', message: '' })
  void channel.terminateProcess({ stoppedByUser: true })
  forks.latest().emit('exit', 0)
  await begins('b')
  notice(null)
  await crashNotice
  report('b', { status: 'completed', message: 'Done' })
  expect([statuses().at(-1), endpoint, sent('terminate').length]).toEqual(['completed', expect.anything(), 1])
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

test('the worker comes with the first warm-up and goes after ten idle minutes', async () => {
  expect(forks.processes).toHaveLength(0)
  void channel.warmUp({ requestId: 'warm' })
  await until(() => forks.processes.length).toBe(1)
  say({ type: 'ready' })
  await until(() => sent('initialize').length).toBe(1)
  report('', { status: 'idle' })
  await until(statuses).toEqual(['initializing', 'idle'])
  await channel.warmUp({ requestId: 'again' })
  expect([statuses().at(-1), sent('initialize').length]).toEqual(['idle', 1])

  channel.releaseWhenIdle()
  await clock.pass(599_000)
  expect(sent('terminate')).toHaveLength(0)
  await clock.pass(1000)
  expect(sent('terminate')).toHaveLength(1)
  forks.latest().emit('exit', 0)
  await until(() => releasedServers).toBe(1)
  expect(toldOf('status').at(-1)).toMatchObject({ status: 'terminated', terminationReason: 'idle' })
})
