// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { useModelsStore } from '#renderer/models/store'
import { FakeBridge, sampleDevice } from '#renderer/testing'
import { useWorkflowStore } from '#renderer/workflow/store'
import { AI_INTRO_CHOICE } from '#shared/session'
import { useComposerNotice } from '../composer/notice.ts'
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
const run = { taskId: 'task', runId: 'run', name: 'Morning round', input }
let main: FakeBridge
const sent = (channel: string) =>
  main.sent.flatMap((message) => (message.channel === channel ? message.args : []))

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
  // The main process knows it by this id.
  expect(await start()).toMatchObject({
    requestId: 'run',
    displayGoal: 'Water the plants',
    selectedSkillIds: ['garden'],
  })
  expect(useDesktopPanelStore.getState()).toMatchObject({ isOpen: true, panelMode: 'control' })
  const notice = () => useComposerNotice.getState().notice
  const show = (requestId: string) =>
    useWorkflowStore.setState({
      isWorkflowStarting: false,
      status: { requestId, status: 'completed', timestamp: 0 },
    })
  // Its result needs the explanation as well, and that of another run would be explained wrongly.
  show('run')
  expect(notice()).toBe('Scheduled: Morning round')
  await act(async () => main.emit('workflow-run-scheduled', { ...run, runId: 'next' }))
  expect(useWorkflowStore.getState().status.requestId).toBe('next')
  expect(notice()).toBe('Scheduled: Morning round')
  show('another')
  expect(notice()).toBeNull()
})

test.each([
  ['auto', 'auto'],
  ['control', 'automate'],
] as const)('a run shows its tab, and "%s" becomes "%s"', async (panelMode, mode) => {
  useDesktopPanelStore.setState({ panelMode })
  await start()
  expect(useDesktopPanelStore.getState()).toMatchObject({ activeTab: 'automate', panelMode: mode })
})

test.each<[string, () => void, 'busy' | 'notStarted']>([
  [
    'while a question waits',
    () => useWorkflowStore.setState({ pendingQuestion: { requestId: 'q', prompt: '', fields: [] } as never }),
    'busy',
  ],
  ['without a computer that could do it', () => useDeviceStore.setState({ devices: [] }), 'notStarted'],
])('%s nothing begins, and the schedule hears why', async (_name, happen, reason) => {
  happen()
  expect(await start()).toBeUndefined()
  expect(sent('scheduled-run-refused')).toEqual([{ runId: 'run', reason }])
})
