// @vitest-environment happy-dom
import { act, cleanup, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { FakeBridge } from '#renderer/testing'
import { useWorkflowStore } from '../store/index.ts'
import { RunAttention } from './attention.tsx'

beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  useWorkflowStore.setState(useWorkflowStore.getInitialState())
})
afterEach(cleanup)

const choice = {
  id: 'whom',
  type: 'choice',
  title: 'Whom?',
  options: ['Mia', 'Tom'],
  required: true,
} as const
const name = { id: 'name', type: 'text', title: 'Name', required: true } as const

test.each([
  ['a field', 'Greet somebody', [name, choice], 'Name'],
  ['a choice', ' Greet somebody\n', [choice, name], 'Mia'],
  ['a field, where nothing is written', '', [name], 'Name'],
  ['nothing, while another text is written', 'And then', [name], 'Goal'],
] as const)('a question gives the keyboard to %s', (_, written, fields, expected) => {
  useWorkflowStore.setState({
    currentUserInput: { goal: 'Greet somebody', continuation: false, timestamp: 0 },
  })
  show(
    <>
      <textarea aria-label="Goal" defaultValue={written} />
      <RunAttention />
    </>,
  )
  screen.getByLabelText('Goal').focus()
  act(() => useWorkflowStore.getState().setPendingQuestion({ requestId: 'question', fields, timestamp: 1 }))
  const { activeElement } = document
  expect(activeElement?.getAttribute('aria-label') ?? activeElement?.textContent).toBe(expected)
})
