// @vitest-environment happy-dom
import { act, cleanup, fireEvent, renderHook, screen, waitFor } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useDeviceStore } from '#renderer/controls'
import { show } from '#renderer/design-system/testing'
import { FakeBridge, sampleDevice, toldList } from '#renderer/testing'
import { useWorkflowIpcListener } from '#renderer/workflow/run'
import { useWorkflowStore } from '#renderer/workflow/store'
import type { AiHistorySession } from '#shared/ai-history'
import type { SkillSummary } from '#shared/extensions'
import type { WorkflowStatusUpdate } from '#shared/workflow'
import { SessionPage } from './session-page.tsx'

let main: FakeBridge
let session: AiHistorySession
let isStored = true
const message = (role: 'user' | 'assistant', content: string) => ({
  id: content,
  role,
  content,
  timestamp: new Date().toISOString(),
})

const open = (id: string) =>
  show(
    <Routes>
      <Route path="/ai-history/:sessionId" element={<SessionPage />} />
    </Routes>,
    `/ai-history/${id}`,
  )

beforeEach(async () => {
  isStored = true
  session = {
    id: 'chat',
    title: 'Invoices',
    messages: [message('user', 'Sort the invoices'), message('assistant', 'All are sorted.')],
    createdAt: '2026-01-01T10:00:00Z',
    updatedAt: '2026-01-01T10:01:00Z',
    source: 'workflow',
    isComplete: true,
    metadata: { schemaVersion: 1 },
  }
  const skill = { id: 'polite', name: 'Polite letters', description: 'Writes kindly', enabled: true }
  main = new FakeBridge({
    'ai-history-session': () => (isStored ? session : null),
    'skills-list': () => toldList([skill as SkillSummary]),
    'connectors-list': () => [],
  })
  Object.assign(window, { norvanta: main })
  useWorkflowStore.setState(useWorkflowStore.getInitialState())
  useDeviceStore.setState({ devices: [sampleDevice('computer')], virtualDeviceId: 'computer' })
  renderHook(() => useWorkflowIpcListener())
  open('chat')
  await screen.findByText('All are sorted.')
})
afterEach(cleanup)

const started = () =>
  main.sent.flatMap(({ channel, args }) =>
    channel === 'workflow-start' ? [args[0] as { requestId: string; displayGoal: string }] : [],
  )
const tell = (status: WorkflowStatusUpdate['status'], more: Partial<WorkflowStatusUpdate> = {}) =>
  main.emit('workflow-status', { requestId: started().at(-1)?.requestId, status, timestamp: 1, ...more })

test('a past run is gone on with, asks for consent on its page, and ends there', async () => {
  const field = () => screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Continue' })
  fireEvent.change(field(), { target: { value: 'Delete the rest' } })
  fireEvent.keyDown(field(), { key: 'Enter' })
  await waitFor(() =>
    expect(started()).toMatchObject([{ displayGoal: 'Delete the rest', continueFromSessionId: session.id }]),
  )
  const toolApproval = {
    requestId: 'approval',
    actionRequests: [{ name: 'delete_path', args: { path: '/home/mia/old' } }],
    reviewConfigs: [],
    timestamp: 1,
  }
  act(() => {
    main.emit('workflow-active-session', { sessionId: 'chat', isRunning: true, goal: 'Delete the rest' })
    tell('waitingForUser')
    main.emit('workflow-tool-approval', toolApproval)
  })
  screen.getByText('Live')
  screen.getByText('/home/mia/old')
  screen.getByText('Delete the rest')
  expect(field().readOnly).toBe(true)
  fireEvent.click(screen.getByRole('button', { name: 'Reject' }))
  expect(main.sent.at(-1)).toMatchObject({ channel: 'workflow-decide-tools' })

  session = {
    ...session,
    messages: [...session.messages, message('user', 'Delete the rest'), message('assistant', 'I left it.')],
  }
  act(() => {
    tell('completed', { message: 'I left it.' })
    main.emit('workflow-active-session', { sessionId: 'chat', isRunning: false })
    main.emit('ai-history-changed')
  })
  await screen.findByText('I left it.')
  expect(screen.getAllByText('Delete the rest')).toHaveLength(1)
  expect(screen.queryByText('Live')).toBeNull()
})

test('a run of another conversation leaves the page as it is, and a text waits until it is over', async () => {
  act(() => {
    main.emit('workflow-active-session', { sessionId: 'other', isRunning: true, goal: 'Something else' })
    main.emit('workflow-status', { requestId: 'other run', status: 'thinking', timestamp: 1 })
  })
  expect(screen.queryByText('Something else')).toBeNull()
  const field = screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Continue' })
  fireEvent.change(field, { target: { value: 'And by month' } })
  await act(async () => fireEvent.keyDown(field, { key: 'Enter' }))
  expect([started(), field.value]).toEqual([[], 'And by month'])
})

test('a follow-up takes along the skills that are chosen for it, once', async () => {
  const field = screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Continue' })
  const write = (value: string) => fireEvent.change(field, { target: { value } })
  const send = () => fireEvent.keyDown(field, { key: 'Enter' })
  write('/poli')
  fireEvent.click(await screen.findByRole('option', { name: 'Polite letters' }))
  write('Write to Ada')
  send()
  await waitFor(() =>
    expect(started()).toMatchObject([{ displayGoal: 'Write to Ada', selectedSkillIds: ['polite'] }]),
  )
  act(() => tell('completed'))
  write('And to Bob')
  send()
  await waitFor(() => expect(started()[1]).toMatchObject({ displayGoal: 'And to Bob', selectedSkillIds: [] }))
})

test('what is written while a follow-up is only beginning stays', async () => {
  const field = screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Continue' })
  fireEvent.change(field, { target: { value: 'And by month' } })
  fireEvent.keyDown(field, { key: 'Enter' })
  fireEvent.change(field, { target: { value: 'Then send them' } })
  await waitFor(() => expect(started()).toMatchObject([{ displayGoal: 'And by month' }]))
  await act(() => Promise.resolve())
  expect(field.value).toBe('Then send them')
})

test('a text that was begun is still there for whoever comes back to the page', async () => {
  const write = (value: string) =>
    fireEvent.change(screen.getByRole('textbox', { name: 'Continue' }), { target: { value } })
  write('And by')
  cleanup()
  open('other')
  expect((await screen.findByRole<HTMLTextAreaElement>('textbox', { name: 'Continue' })).value).toBe('')
  cleanup()
  open('chat')
  await screen.findByDisplayValue('And by')
})

test('a text for the context of one conversation is offered to no other', async () => {
  const contextOf = async (id: string) => {
    cleanup()
    open(id)
    fireEvent.click(await screen.findByRole('button', { name: 'Add context' }))
    fireEvent.click(await screen.findByRole('menuitemradio', { name: 'Other…' }))
    return screen.findByRole<HTMLTextAreaElement>('textbox', { name: 'Add custom context' })
  }
  fireEvent.change(await contextOf('chat'), { target: { value: 'Figures of May' } })
  expect((await contextOf('other')).value).toBe('')
  expect((await contextOf('chat')).value).toBe('Figures of May')
})

test('a follow-up that never began is told as failed, also when the same was asked before', async () => {
  const field = screen.getByRole('textbox', { name: 'Continue' })
  fireEvent.change(field, { target: { value: 'Sort the invoices' } })
  fireEvent.keyDown(field, { key: 'Enter' })
  await waitFor(() => expect(started()).toHaveLength(1))
  act(() => tell('failed', { errorCode: 'MODEL_LOAD_FAILED' }))
  expect(screen.getAllByText('Sort the invoices')).toHaveLength(2)
  fireEvent.click(screen.getByRole('button', { name: 'Retry' }))
  await waitFor(() =>
    expect(started()[1]).toMatchObject({ displayGoal: 'Sort the invoices', continueFromSessionId: 'chat' }),
  )
})

test('a run that isn’t stored yet has its goal as title, and can be stopped', async () => {
  isStored = false
  act(() => {
    main.emit('workflow-active-session', { sessionId: 'chat', isRunning: true, goal: 'Water the plants' })
    main.emit('workflow-status', { requestId: 'new run', status: 'thinking', timestamp: 1 })
    main.emit('ai-history-changed')
  })
  await screen.findByRole('heading', { name: 'Water the plants' })
  fireEvent.click(screen.getByRole('button', { name: 'Stop' }))
  expect(main.sent.map(({ channel }) => channel)).toContain('workflow-terminate')
})
