// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { useModelsStore } from '#renderer/models/store'
import { FakeBridge, sampleDevice } from '#renderer/testing'
import { useWorkflowStore } from '#renderer/workflow/store'
import { AI_INTRO_CHOICE } from '#shared/session'
import type { WorkflowToolApproval } from '#shared/workflow'
import { useDesktopPanelStore } from '../store/index.ts'
import { useScheduledTaskRunner } from './index.ts'

const input = {
  goal: 'Water the plants',
  context: null,
  attachments: [],
  selectedSkillIds: ['garden'],
  selectedMcpServerIds: [],
  mode: 'auto',
}
const run = { taskId: 'task', runId: 'run', input }
let main: FakeBridge
const sent = (channel: string) =>
  main.sent.flatMap((message) => (message.channel === channel ? message.args : []))
const emit: FakeBridge['emit'] = (...message) => act(() => main.emit(...message))

/** Answers with the id that the assistant's run has. */
const start = async () => {
  await act(async () => main.emit('workflow-run-scheduled', run))
  const [request] = sent('workflow-start') as { requestId: string; selectedSkillIds: string[] }[]
  return request
}

beforeEach(() => {
  main = new FakeBridge({ 'models-is-downloaded': () => true, 'models-fits-on-disk': () => true })
  Object.assign(window, { norvanta: main })
  localStorage.setItem(AI_INTRO_CHOICE, 'accepted')
  // It controls another computer just now.
  useDeviceStore.setState({ devices: [sampleDevice('computer')], virtualDeviceId: 'computer' })
  useCurrentDeviceStore.setState({ id: 'other', device: sampleDevice('other') })
  useModelsStore.setState(useModelsStore.getInitialState())
  useWorkflowStore.setState(useWorkflowStore.getInitialState())
  useDesktopPanelStore.setState(useDesktopPanelStore.getInitialState())
  renderHook(useScheduledTaskRunner)
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('runs come once the computer is known on which they happen', () => {
  cleanup()
  const isReady = () => main.sent.filter(({ channel }) => channel === 'workflow-runner-ready').length
  const before = isReady()
  useDeviceStore.setState({ devices: [] })
  renderHook(useScheduledTaskRunner)
  expect(isReady()).toBe(before)
  for (const devices of [[sampleDevice('computer')], [], [sampleDevice('computer')]])
    act(() => useDeviceStore.setState({ devices }))
  expect(isReady()).toBe(before + 1)
})

test('a run opens the panel, and leaves alone what somebody is writing there', async () => {
  useDesktopPanelStore.setState({ composerText: 'jump', panelMode: 'control' })
  expect(await start()).toMatchObject({ displayGoal: 'Water the plants', selectedSkillIds: ['garden'] })
  expect(useDesktopPanelStore.getState()).toMatchObject({ isOpen: true, panelMode: 'control' })
})

test.each([
  ['completed', undefined, 'success'],
  ['failed', 'EXECUTION_FAILED', 'failed'],
  ['failed', 'CANCELED', 'interrupted'],
  ['terminated', undefined, 'interrupted'],
] as const)('one that is %s (%s) reads as %s', async (status, errorCode, outcome) => {
  const request = await start()
  const { requestId = '' } = request ?? {}
  emit('workflow-active-session', { sessionId: 'session', isRunning: true })
  expect(sent('scheduled-run-session')).toEqual([{ taskId: 'task', runId: 'run', sessionId: 'session' }])
  // Another one was refused meanwhile.
  emit('workflow-error', { requestId: 'other', status: 'failed', errorCode: 'CANCELED', timestamp: 0 })
  for (let time = 0; time < 2; time++) {
    emit(errorCode ? 'workflow-error' : 'workflow-status', { requestId, status, errorCode, timestamp: 0 })
    emit('workflow-active-session', { sessionId: 'session', isRunning: false })
  }
  expect(sent('scheduled-run-result')).toMatchObject([{ status: outcome, sessionId: 'session' }])
})

test.each<[string, () => void, string]>([
  [
    'while a question waits',
    () => useWorkflowStore.setState({ pendingQuestion: { requestId: 'q', prompt: '', fields: [] } as never }),
    'Skipped because another workflow was already running.',
  ],
  [
    'without a computer that could do it',
    () => useDeviceStore.setState({ devices: [] }),
    "The assistant couldn't begin on this computer.",
  ],
])('%s nothing begins, and the task says so', async (_name, happen, error) => {
  happen()
  expect(await start()).toBeUndefined()
  expect(sent('scheduled-run-result')).toEqual([{ taskId: 'task', runId: 'run', status: 'failed', error }])
})

test('whoever isn’t there has said no after ten minutes, and the run goes on', async () => {
  await start()
  vi.useFakeTimers()
  const approval = { requestId: 'card', actionRequests: [{ name: 'run_command' }], reviewConfigs: [] }
  emit('workflow-tool-approval', approval as unknown as WorkflowToolApproval)
  vi.advanceTimersByTime(10 * 60_000 - 1)
  expect(sent('workflow-decide-tools')).toEqual([])
  vi.advanceTimersByTime(1)
  expect(sent('workflow-decide-tools')).toEqual([{ requestId: 'card', decisions: [{ type: 'reject' }] }])

  emit('workflow-question', { requestId: 'answered', fields: [] } as never)
  emit('workflow-question-cleared', { requestId: 'answered' })
  emit('workflow-question', { requestId: 'waiting', fields: [] } as never)
  vi.advanceTimersByTime(10 * 60_000)
  expect(sent('workflow-answer-question')).toEqual([{ requestId: 'waiting', answers: {} }])
})
