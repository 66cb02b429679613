// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { FakeBridge } from '#renderer/testing'
import { useWorkflowStore } from './index.ts'

const store = () => useWorkflowStore.getState()
const question = { requestId: 'question', fields: [], timestamp: 1 }
const approval = { requestId: 'approval', actionRequests: [], reviewConfigs: [], timestamp: 1 }
let bridge: FakeBridge

beforeEach(() => {
  bridge = new FakeBridge()
  Object.assign(window, { norvanta: bridge })
  store().reset()
})

test('an answer or a decision leaves once, and takes only its own question or approval away', () => {
  store().setPendingQuestion(question)
  store().setPendingToolApproval(approval)
  store().clearPendingQuestion('an earlier one')
  store().provideToolDecision('an earlier one', [])
  expect(store()).toMatchObject({ pendingQuestion: question, pendingToolApproval: approval })

  store().provideInput({ requestId: 'question', answers: { where: 'here' } })
  store().provideToolDecision('approval', [{ type: 'reject' }])
  expect(store()).toMatchObject({ pendingQuestion: null, pendingToolApproval: null })
  expect(bridge.sent.slice(-2)).toEqual([
    { channel: 'workflow-answer-question', args: [{ requestId: 'question', answers: { where: 'here' } }] },
    {
      channel: 'workflow-decide-tools',
      args: [{ requestId: 'approval', decisions: [{ type: 'reject' }] }],
    },
  ])
})

test('what is being answered belongs to one question', () => {
  store().updateQuestionDraft('first', 'textValues', 'name', 'Mia')
  store().updateQuestionDraft('first', 'selections', 'months', ['April'])
  expect(store().questionDraft).toMatchObject({
    textValues: { name: 'Mia' },
    selections: { months: ['April'] },
  })
  store().updateQuestionDraft('second', 'otherValues', 'name', 'Ada')
  expect(store().questionDraft).toMatchObject({
    requestId: 'second',
    textValues: {},
    otherValues: { name: 'Ada' },
  })
})

test('a stop names the run, and one that is only being prepared is not handed over any more', () => {
  store().setStatus({ requestId: 'run', status: 'initializing', timestamp: 1 })
  store().setIsWorkflowStarting(true)
  store().stopActiveRun()
  expect(store().isWorkflowStarting).toBe(false)
  expect(bridge.sent.at(-1)).toEqual({
    channel: 'workflow-terminate',
    args: [{ requestId: 'run', stoppedByUser: true }],
  })
})
