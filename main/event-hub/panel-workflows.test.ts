import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defaultLocalAppSettings } from '#shared/settings'
import { TestHub } from './testing.ts'

let hub: TestHub
const told = () => hub.windows.panelWindow.told.filter(([channel]) => String(channel).startsWith('workflow'))
const input = {
  goal: 'Tidy up',
  context: null,
  attachments: [],
  selectedSkillIds: [],
  selectedMcpServerIds: [],
  mode: 'automate',
}
const run = (runId: string) => ({ taskId: 'task', runId, name: 'Plants', input })

beforeEach(async () => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  hub = new TestHub()
  await hub.start()
  hub.signIn('ada')
  await expect.poll(() => hub.services.signalRConnectionService.isConnected).toBe(true)
})
afterEach(async () => {
  await hub.end()
  vi.restoreAllMocks()
})

test('another device has the panel start a workflow, which opens for it', async () => {
  const started = ['workflow-start-goal', { prompt: 'Tidy up' }]
  hub.cloud.say('WorkflowStart', { prompt: '  ' })
  hub.cloud.say('WorkflowStart', { prompt: ' Tidy up ' })
  await expect.poll(told).toEqual([started])

  hub.closePanel()
  hub.cloud.say('WorkflowStart', { prompt: 'Tidy up' })
  await expect
    .poll(() => hub.windows.calls.at(-1)?.[1])
    .toBe("/overlay/devices/ada's desk/panel?noToolbar=true")
  expect(told()).toEqual([])
  hub.panelListens()
  expect(told()).toEqual([started])
})

test('where the person forbids it, other devices start nothing', async () => {
  hub.say('settings-updated', { ...defaultLocalAppSettings, disableRemoteWorkflows: true })
  await expect.poll(() => hub.windows.mainWindow.last('settings-changed')).toBeDefined()
  hub.cloud.say('WorkflowStart', { prompt: 'Tidy up' })
  const refusal = 'Ignoring remote workflow start — remote workflows disabled.'
  await expect.poll(() => vi.mocked(console.info).mock.calls).toContainEqual([expect.anything(), refusal])
  expect(told()).toEqual([])
})

test('another device stops a run and answers its question, unless the person forbids it', async () => {
  const say = () => {
    hub.cloud.say('WorkflowInput', { requestId: 'q', answers: { name: 'Ada' } })
    hub.cloud.say('WorkflowStop')
  }
  const arrived = [
    ['workflow input', { requestId: 'q', answers: { name: 'Ada' } }],
    ['workflow stop', { requestId: 'remote-stop', stoppedByUser: true }],
  ]
  say()
  await expect.poll(() => hub.arrived).toEqual(arrived)
  hub.say('settings-updated', { ...defaultLocalAppSettings, disableRemoteWorkflows: true })
  await expect.poll(() => hub.windows.mainWindow.last('settings-changed')).toBeDefined()
  say()
  const refusal = 'Ignoring remote workflow event — remote workflows disabled.'
  const refusals = () => vi.mocked(console.info).mock.calls.filter(([, text]) => text === refusal)
  await expect.poll(refusals).toHaveLength(2)
  expect(hub.arrived).toEqual(arrived)
})

test('a scheduled run waits for a panel that starts it, and its user', () => {
  const { panelWorkflows, userScope } = hub.services
  panelWorkflows.deliverScheduledRun(run('first'))
  hub.say('workflow-runner-ready')
  expect(told()).toEqual([])
  hub.sayFromPanel('workflow-runner-ready')
  // The panel's page is loaded anew before it has started the run.
  hub.sayFromPanel('workflow-runner-ready')
  panelWorkflows.withdrawScheduledRun()
  hub.sayFromPanel('workflow-runner-ready')
  panelWorkflows.deliverScheduledRun(run('second'))
  expect(told()).toEqual(['first', 'first', 'second'].map((id) => ['workflow-run-scheduled', run(id)]))

  hub.closePanel()
  panelWorkflows.deliverScheduledRun(run('third'))
  // It comes without the keyboard.
  expect(hub.windows.calls.at(-1)).toEqual(['createPanelWindow', expect.stringContaining('refocusMain=true')])
  userScope.setUserScope('ben')
  hub.sayFromPanel('workflow-runner-ready')
  expect(told()).toEqual([])
})
