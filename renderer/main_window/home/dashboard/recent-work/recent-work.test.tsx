// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, within } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useDeviceStore } from '#renderer/controls'
import { ThemeContextLoader } from '#renderer/design-system'
import { useRecordCoachStore } from '#renderer/extensions/teaching'
import { projectsSignOut } from '#renderer/projects/store'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, sampleUser, toldList } from '#renderer/testing'
import { i18n } from '#shared/localization'
import type { Project } from '#shared/projects'
import type { ScheduledTask } from '#shared/schedule'
import { HomeLaunchSections } from '../launch-sections.tsx'

const project = (name: string) => ({ id: name, name }) as Project
const missed = {
  id: 'photos',
  name: 'Back up photos',
  enabled: true,
  schedule: { kind: 'once', runAt: 0 },
  nextRunAt: null,
  pendingMissed: { scheduledFor: 0, missedAt: 0 },
  runs: [],
} as unknown as ScheduledTask
const newSession = () => ({
  id: 's',
  title: 'Three subject lines',
  updatedAt: '2027-01-01T08:00:00Z',
  messageCount: 2,
  isComplete: true,
})
let session = newSession()

let main: FakeBridge
const runNow = vi.fn(() => ({ started: true }))
beforeEach(() => {
  session = newSession()
  main = new FakeBridge({
    'projects-list': () => toldList(['Leeds', 'Thesis', 'Recipes', 'Newsletter'].map(project)),
    'ai-history-project-stats': () => ({ Newsletter: { unreadCount: 2, chatCount: 14 } }),
    'scheduled-tasks-page': () => ({ items: [missed], total: 1 }),
    'scheduled-tasks-run-now': runNow,
    'ai-history-page': () => ({ items: [session], total: 1 }),
    'recorder-status': () => ({ isRecording: false }),
  })
  Object.assign(window, { norvanta: main })
  localStorage.clear()
  useRecordCoachStore.getState().refresh()
  projectsSignOut.forget()
  useDeviceStore.setState(useDeviceStore.getInitialState())
  useCurrentUserStore.setState({ currentUser: sampleUser })
  setI18n(i18n)
})
afterEach(cleanup)

const open = () =>
  render(
    <ThemeContextLoader>
      <RouterProvider
        router={createMemoryRouter([{ path: '*', element: <HomeLaunchSections isRemote={false} /> }])}
      />
    </ThemeContextLoader>,
  )
const rowsOf = async (name: string) =>
  within(await screen.findByRole('list', { name }, { timeout: 30_000 })).getAllByRole('listitem')

test('projects with new results come first, and a missed task is run at once', async () => {
  open()
  const projects = await rowsOf('Projects')
  expect(projects.map((row) => within(row).getByRole('link').textContent)).toEqual([
    expect.stringMatching(/^Newsletter2 new14 chats/),
    expect.stringMatching(/^Leeds/),
    expect.stringMatching(/^Thesis/),
  ])
  await screen.findByText('1 project has new results')
  await rowsOf('Scheduled tasks')
  fireEvent.click(screen.getByRole('button', { name: 'Run now' }))
  await vi.waitFor(() => expect(runNow).toHaveBeenCalledWith('photos', undefined))
  await rowsOf('Recent AI history')
})

test('a part that fails leaves only its own gap', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // Its row can't be drawn.
  Object.assign(session, { title: null })
  open()
  await rowsOf('Projects')
  await rowsOf('Scheduled tasks')
  await vi.waitFor(() =>
    expect(console.error).toHaveBeenCalledWith('A part of the page failed:', expect.anything()),
  )
  expect(screen.queryByRole('list', { name: 'Recent AI history' })).toBeNull()
  screen.getByRole('button', { name: 'Voice controls' })
})

test('the invitation to teach becomes shorter once declined, and is gone during a recording', async () => {
  const userPreferences = { ...sampleUser.userPreferences, featureFlags: ['enableWorkflowRecording'] }
  useCurrentUserStore.setState({ currentUser: { ...sampleUser, userPreferences } })
  open()
  const launches = () => main.sent.flatMap(({ channel, args }) => (channel === 'panel-launch' ? args : []))
  fireEvent.click(await screen.findByRole('button', { name: 'Show me how' }, { timeout: 30_000 }))
  expect(launches()).toEqual([{ mode: 'automate', record: true, recordCoach: true }])
  fireEvent.click(screen.getByRole('button', { name: 'Not now' }))
  expect(document.activeElement?.textContent).toBe('Record a workflow')
  fireEvent.click(screen.getByRole('button', { name: 'Record a workflow' }))
  expect(launches().at(-1)).toMatchObject({ recordCoach: false })
  expect(screen.queryByRole('button', { name: 'Not now' })).toBeNull()
  act(() => main.emit('recorder-status-changed', { isRecording: true }))
  expect(screen.queryByRole('button', { name: 'Record a workflow' })).toBeNull()
})
