// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { FakeBridge } from '#renderer/testing'
import { useWorkflowStore } from '../store/index.ts'
import { WorkflowFeedbackRow } from './index.ts'

afterEach(() => {
  cleanup()
  useWorkflowStore.getState().reset()
})

const finishRun = (requestId: string) =>
  useWorkflowStore.setState({
    currentUserInput: { goal: 'Tidy up', continuation: false, timestamp: 0 },
    status: { requestId, status: 'completed', timestamp: 0 },
  })
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))

test('one vote per run, which can be explained, again when that failed', async () => {
  const rate = vi.fn<(isPositive: boolean) => string | null>(() => null)
  const describeRating = vi.fn(() => true)
  const answers = { 'usage-rate-run': rate, 'usage-describe-rating': describeRating }
  Object.assign(window, { norvanta: new FakeBridge(answers) })
  show(<WorkflowFeedbackRow />)
  expect(screen.queryByRole('button'), 'Nothing ran yet').toBeNull()

  act(() => finishRun('first'))
  press('Thumbs down')
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Thumbs up' }).disabled).toBe(true)
  fireEvent.change(screen.getByRole('textbox'), { target: { value: ' Too slow ' } })
  // Somebody looks at another tab of the panel.
  cleanup()
  show(<WorkflowFeedbackRow />)
  screen.getByDisplayValue('Too slow')
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Thumbs up' }).disabled).toBe(true)
  press('Send feedback')
  await screen.findByRole('alert')
  rate.mockReturnValue('noted')
  press('Send feedback')
  await screen.findByText('Thanks for your feedback.')
  expect(rate.mock.calls).toEqual([[false], [false], [false]])
  expect(describeRating.mock.calls).toEqual([['noted', { text: 'Too slow', includesRun: false }]])

  act(() => finishRun('second'))
  press('Thumbs up')
  press('Cancel')
  expect(screen.queryByRole('textbox')).toBeNull()
})
