// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showPages } from '#renderer/design-system/testing'
import { useCurrentUserStore, useOrganizationStore } from '#renderer/session'
import { FakeBridge, FakeCloud, loadPages, sampleUser, servePreferences } from '#renderer/testing'
import { accountEndpoints, type OrganizationMembership } from '#shared/cloud'
import { outsidePages } from '#shared/config'
import { extensionRoutes } from '../routes.ts'

await loadPages(extensionRoutes)

let main: FakeBridge
let cloud: FakeCloud
const install = vi.fn(() => true)
beforeEach(() => {
  main = new FakeBridge({
    'gamepad-is-supported': () => true,
    'gamepad-is-driver-installed': () => false,
    'gamepad-install-driver': install,
    'automation-api-state': () => ({ enabled: false }),
  })
  Object.assign(window, { norvanta: main })
  cloud = servePreferences(new FakeCloud())
  useCurrentUserStore.setState({ currentUser: sampleUser })
})
afterEach(cleanup)

const open = async (path = '') => {
  showPages(extensionRoutes, `/extensions/features${path}`)
  await screen.findByRole('searchbox')
  await act(async () => {})
}
const titles = () => screen.getAllByRole('heading', { level: 3 }).map(({ textContent }) => textContent)
const card = (name: string) =>
  within(screen.getByRole('heading', { name }).closest('[role=article]') as HTMLElement)
const savedFlags = () =>
  cloud.callsOf(accountEndpoints.updateUserPreferences).map(({ content }) => content?.featureFlags)

test('features are found by their words, and those that lead nowhere are left out', async () => {
  await open()
  expect(titles()).toHaveLength(8)
  const search = (value: string) => fireEvent.change(screen.getByRole('searchbox'), { target: { value } })
  search('vigem')
  expect(titles()).toEqual(['Gamepad Support'])
  search('PORTAL')
  expect(titles()).toEqual(['Projects & Teams'])
  cleanup()
  for (const page of outsidePages) Object.assign(main.page.config, { [page]: undefined })
  await open()
  expect(titles()).toEqual([
    'Camera Controls',
    'Gamepad Support',
    'Projects & Teams',
    'Automate HTTP Server',
    'Record a Workflow',
  ])
})

test('the camera is switched on and off for the account', async () => {
  await open()
  const camera = () => card('Camera Controls').getByRole('switch')
  for (const checked of [true, false]) {
    fireEvent.click(camera())
    await vi.waitFor(() => expect((camera() as HTMLInputElement).checked).toBe(checked))
  }
  const { featureFlags } = sampleUser.userPreferences
  expect(savedFlags()).toEqual([[...featureFlags, 'enableCameraControls'], featureFlags])
})

test('the driver of others is installed only after people have read what it is', async () => {
  await open()
  const gamepad = () => card('Gamepad Support').getByRole('switch') as HTMLInputElement
  fireEvent.click(gamepad())
  fireEvent.click(within(screen.getByRole('dialog')).getByRole('button', { name: 'Cancel' }))
  expect(install).not.toHaveBeenCalled()
  fireEvent.click(gamepad())
  fireEvent.click(screen.getByRole('button', { name: 'Install ViGEm driver' }))
  await vi.waitFor(() => expect(gamepad().checked).toBe(true))
  expect(gamepad().disabled).toBe(true)
  await vi.waitFor(() => expect(savedFlags().at(-1)).toContain('enableGamepadSupport'))
})

test('a recording starts from its page once recordings are on', async () => {
  await open('/open/workflow-recording')
  const start = () => screen.queryByRole('button', { name: 'Record a workflow' })
  expect(start()).toBeNull()
  const userPreferences = { ...sampleUser.userPreferences, featureFlags: ['enableWorkflowRecording'] }
  act(() => useCurrentUserStore.setState({ currentUser: { ...sampleUser, userPreferences } }))
  const membership = { organization: { allowMemberManagedSkills: false } } as OrganizationMembership
  act(() => useOrganizationStore.setState({ memberships: [membership] }))
  fireEvent.click(start() as HTMLElement)
  fireEvent.click(
    within(await screen.findByRole('dialog', { name: 'Access denied.' })).getByRole('button', {
      name: 'Close',
    }),
  )
  expect(main.sent.map(({ channel }) => channel)).not.toContain('panel-launch')
  act(() => useOrganizationStore.setState({ memberships: [] }))
  fireEvent.click(start() as HTMLElement)
  expect(main.sent).toContainEqual({
    channel: 'panel-launch',
    args: [{ mode: 'automate', record: true, recordCoach: true }],
  })
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})
