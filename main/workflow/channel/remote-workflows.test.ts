import { expect, test } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import type { RunWait, WorkflowStep } from '#shared/workflow'
import type { WorkflowEvent } from '../run/index.ts'
import { RemoteWorkflows } from './remote-workflows.ts'

test('other devices hear of a run, not of each of many statuses, and nothing of the person before', async () => {
  const clock = new FakeClock()
  const sent: unknown[][] = []
  let steps: Partial<WorkflowStep>[] = []
  let isDisabled = false
  let isConnected = true
  const remote = new RemoteWorkflows({
    hub: {
      get isConnected() {
        return isConnected
      },
      sendGenericEvent: async (method, [content]) => void sent.push([method, content]),
    },
    isDisabled: () => isDisabled,
    steps: () => steps as WorkflowStep[],
    modelName: () => undefined,
    clock,
  })
  const tell = (status: string, waitsFor?: RunWait) =>
    remote.follow({ channel: 'workflow-status', runId: 'a', payload: { status, waitsFor } } as WorkflowEvent)
  const titles = () =>
    sent.splice(0).map(([, content]) => (content as { statusMessages: string[] }).statusMessages)

  for (const title of ['one', 'two', 'three']) {
    steps = [{ title }]
    tell('thinking')
  }
  await clock.pass(250)
  expect(titles()).toEqual([['one'], ['three']])
  tell('waitingForUser', { until: 'back', name: 'Letter' })
  await clock.pass(250)
  expect(sent.splice(0), 'It goes on by itself').toMatchObject([['SendWorkflowStatus', { isRunning: true }]])

  const question = { requestId: 'q', fields: [], timestamp: 0 }
  remote.follow({ channel: 'workflow-question', runId: 'a', payload: question })
  remote.sendAgain()
  expect(sent.splice(0).map(([method]) => method)).toEqual([
    'SendWorkflowQuestion',
    'SendWorkflowStatus',
    'SendWorkflowQuestion',
  ])

  // It is answered here while they can't be told.
  isConnected = false
  remote.follow({ channel: 'workflow-question-cleared', runId: 'a', payload: { requestId: 'q' } })
  isConnected = true
  for (const _ of 'ab') remote.sendAgain()
  expect(sent.splice(0).map(([method]) => method)).toEqual([
    'SendWorkflowStatus',
    'ClearWorkflowQuestion',
    'SendWorkflowStatus',
  ])

  tell('completed')
  remote.forget()
  sent.length = 0
  await clock.pass(1000)
  remote.sendAgain()
  isDisabled = true
  tell('thinking')
  expect(sent).toEqual([])
})
