// @vitest-environment happy-dom
import { cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showPages } from '#renderer/design-system/testing'
import { registrySignOut } from '#renderer/extensions/registry'
import { connectorsSignOut } from '#renderer/extensions/stores'
import { FakeBridge, FakeCloud, loadPages, toldList } from '#renderer/testing'
import { ApiResult, type ExtensionRegistration, getOAuthCredentials, mcpServerEndpoints } from '#shared/cloud'
import { subscribe } from '#shared/events'
import type { McpServer } from '#shared/extensions'
import { extensionRoutes } from '../routes.ts'

await loadPages(extensionRoutes)

const mail = {
  id: 'mail',
  name: 'my-mail',
  description: 'Reads mail',
  transport: 'http',
  url: 'https://mail.example/mcp',
  authType: 'none',
  enabled: true,
  cachedTools: [],
  connectionStatus: 'ok',
  source: 'user',
  remoteId: 'r1',
  remoteVersion: 1,
} as unknown as McpServer
let entry: ExtensionRegistration
let cloud: FakeCloud
let servers: McpServer[]

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  entry = {
    id: 'r1',
    name: 'my-mail',
    displayName: 'Mail for all',
    shortDescription: 'Reads',
    description: 'Reads mail',
    isOfficial: false,
    isPublic: false,
    version: 1,
  }
  servers = [mail]
  const bridge: FakeBridge = new FakeBridge({
    'skills-list': () => toldList([]),
    'connectors-list': () => servers,
    'connectors-set-remote-meta': () => mail,
    'connectors-import-registration': () => {
      servers = [{ ...mail, remoteVersion: 2, enabled: false }]
      return servers[0]
    },
  })
  Object.assign(window, { norvanta: bridge })
  connectorsSignOut.forget()
  registrySignOut.forget()
  cloud = new FakeCloud()
    .answer(mcpServerEndpoints.getMine, () => [entry])
    .answer(mcpServerEndpoints.getById, () => entry)
    .answer(mcpServerEndpoints.update, () => entry)
    .answer(getOAuthCredentials, {})
    .answer(mcpServerEndpoints.withdraw, () => {
      entry = { ...entry, publicationStatus: 'NotSubmitted' }
      return entry
    })
})
afterEach(cleanup)

const open = (path: string) => showPages(extensionRoutes, path)
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }))
const share = async () => {
  const router = open('/extensions/connectors')
  await waitFor(() => expect(cloud.callsOf(mcpServerEndpoints.getMine)).not.toEqual([]))
  await press('Share')
  return router
}

test('what the marketplace refused is offered again with the reviewer’s words in sight', async () => {
  entry = { ...entry, publicationStatus: 'Rejected', lastReviewNotes: 'Which countries?' }
  const router = await share()
  await screen.findByText('Which countries?')
  const notes = () => screen.getByLabelText<HTMLInputElement>('Notes for the reviewer (optional)')
  fireEvent.change(notes(), { target: { value: 'All.' } })
  // An Escape, or a press beside the dialog, may be a mistake.
  fireEvent.keyDown(notes(), { key: 'Escape' })
  const question = within(await screen.findByRole('dialog', { name: 'You have unsaved changes.' }))
  fireEvent.click(question.getByRole('button', { name: 'Close' }))
  await waitFor(() => expect(screen.getAllByRole('dialog')).toHaveLength(1))
  cloud.answer(mcpServerEndpoints.submitForReview, ApiResult.Invalid('Too many today'))
  await press('Resubmit for review')
  expect((await screen.findByRole('alert')).textContent).toContain('“Too many today”')
  expect(notes().value).toBe('All.')

  cloud.answer(mcpServerEndpoints.submitForReview, entry)
  await press('Resubmit for review')
  await waitFor(() => expect(router.state.location.pathname).toBe('/extensions/connectors'))
  expect(cloud.callsOf(mcpServerEndpoints.update).at(-1)?.content).toMatchObject({
    displayName: 'Mail for all',
  })
  expect(cloud.callsOf(mcpServerEndpoints.submitForReview).at(-1)?.content).toEqual({ notes: 'All.' })
})

test('what waits for its review can only be withdrawn, and is free again then', async () => {
  entry = { ...entry, publicationStatus: 'PendingReview' }
  await share()
  expect(screen.queryByLabelText('Display name')).toBeNull()
  await press('Withdraw submission')
  expect((await screen.findByLabelText<HTMLInputElement>('Display name')).value).toBe('Mail for all')
})

test('a newer version that leads elsewhere is taken over, and the person hears that it is off', async () => {
  entry = {
    ...entry,
    version: 2,
    transportType: 'Http',
    serverUrl: 'https://other.example',
    authType: 'None',
  }
  const told = vi.fn()
  subscribe('alertWarning', told)
  open('/extensions/connectors')
  await press('Sync')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Sync' })).toBeNull())
  expect(told.mock.calls[0]?.[0].message).toContain('“my-mail” now leads somewhere else')
})
