// @vitest-environment happy-dom
import { cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { showPages } from '#renderer/design-system/testing'
import { connectorsSignOut } from '#renderer/extensions/stores'
import { FakeBridge, FakeCloud, loadPages, toldList } from '#renderer/testing'
import type { McpServer } from '#shared/extensions'
import { extensionRoutes } from '../routes.ts'

await loadPages(extensionRoutes)

const tool = (name: string) => ({ name, description: `Does ${name}`, tokenEstimate: 100 })

const server = (name: string, more: Partial<McpServer> = {}): McpServer => ({
  id: name,
  name,
  description: `Offers ${name}`,
  transport: 'http',
  url: 'https://server.example/mcp',
  authType: 'none',
  enabled: true,
  activation: 'manual',
  requireApproval: true,
  cachedTools: [],
  connectionStatus: 'unknown',
  source: 'user',
  createdAt: 0,
  updatedAt: 0,
  hasApiKey: false,
  hasOauthClientSecret: false,
  oauthConnected: false,
  ...more,
})

let servers: McpServer[]
let calls: unknown[][]
let bridge: FakeBridge
/** The error with which signing in fails. */
let refusal: string | undefined
/** Nobody answers in the browser any more. */
let isBrowserClosed: boolean
let endSignIn: (error: Error) => void

/** Stores a change of a server, and notes who asked for it. */
const change = (channel: string, id: string, part: Partial<McpServer>, ...told: unknown[]) => {
  calls.push([channel, ...told])
  const stored = { ...(servers.find((one) => one.id === id) ?? server(id)), ...part }
  servers = [...servers.filter((one) => one.id !== id), stored]
  bridge.emit('connectors-changed')
  return stored
}

beforeEach(() => {
  servers = []
  calls = []
  refusal = undefined
  isBrowserClosed = false
  bridge = new FakeBridge({
    'skills-list': () => toldList([]),
    'connectors-list': () => servers,
    'connectors-context-window': () => 1000,
    'connectors-create': ({ env, ...input }) =>
      change('create', input.name, { ...input, secretEnvKeys: Object.keys(env ?? {}) }, input.args, env),
    'connectors-update': ({ id, env: _, ...input }) => change('update', id, input, id),
    'connectors-set-secret': (id, ...secret) => change('set-secret', id, {}, ...secret),
    'connectors-clear-secret': (id, ...secret) => change('clear-secret', id, {}, ...secret),
    'connectors-set-disabled-tools': (id, names) => {
      if (refusal) throw new Error(refusal)
      return change('tools', id, { disabledTools: names }, names)
    },
    'connectors-sign-in': (id) => {
      if (refusal) throw new Error(`Error invoking remote method 'connectors-sign-in': Error: ${refusal}`)
      if (isBrowserClosed) {
        change('wait', id, { busy: 'signIn' })
        return new Promise((_resolve, reject) => {
          endSignIn = (error) => {
            change('end', id, { busy: undefined })
            reject(error)
          }
        })
      }
      return change('sign-in', id, { oauthConnected: true })
    },
    'connectors-cancel-sign-in': () => endSignIn(new Error('Authorization was cancelled.')),
    'connectors-sign-out': (id) => change('sign-out', id, { oauthConnected: false }),
    'connectors-test': (id) =>
      change('test', id, { connectionStatus: 'ok', cachedTools: [tool('echo'), tool('add')] }),
    'connectors-delete': (id) => {
      servers = servers.filter((one) => one.id !== id)
      bridge.emit('connectors-changed')
    },
  })
  Object.assign(window, { norvanta: bridge })
  connectorsSignOut.forget()
  new FakeCloud()
})
afterEach(cleanup)

const open = (path: string) => showPages(extensionRoutes, `/extensions/connectors${path}`)
const write = async (name: string, value: string) =>
  fireEvent.change(await screen.findByLabelText(name), { target: { value } })
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }))
const choose = async (name: string) => fireEvent.click(await screen.findByRole('radio', { name }))

test('a program is tested before it is saved, and becomes one server whose keys nobody reads', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  open('/new')
  await press('Test connection')
  expect(document.activeElement).toBe(screen.getByLabelText('Name'))
  expect(calls).toEqual([])
  await write('Name', 'My documents')
  await write('Description', 'Reads them')
  await write('Command', 'documents-server')
  await write('Arguments', '--root "C:\\My documents"')
  await write('New variable', 'API_KEY=sk-1')
  expect(screen.getByLabelText<HTMLInputElement>('API_KEY')).toMatchObject({
    type: 'password',
    value: 'sk-1',
  })
  await press('Test connection')
  fireEvent.click(await screen.findByRole('checkbox', { name: 'add' }))
  await press('Add server')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(calls).toEqual([
    ['create', ['--root', 'C:\\My documents'], { API_KEY: 'sk-1' }],
    ['test'],
    ['update', 'my-documents'],
  ])
  within(screen.getByRole('article')).getByText('1/2')
})

test('who tests a new server and cancels has none, and nobody loses it by mistake', async () => {
  open('/new')
  await write('Name', 'documents')
  await write('Description', 'Reads them')
  await write('Command', 'documents-server')
  await press('Test connection')
  await screen.findByRole('checkbox', { name: 'add' })
  screen.getByRole('dialog', { name: 'Add server' })
  await press('Cancel')
  await press('Exit without saving')
  await screen.findByText('No connectors yet')
  expect(servers).toEqual([])
})

test('headers that a server wants can be filled in however it lets people in', async () => {
  servers = [server('mail', { authType: 'oauth', headers: { 'X-Team': '' }, secretHeaderKeys: ['X-Own'] })]
  open('/edit/mail')
  await write('X-Team', 'blue')
  expect(screen.queryByLabelText('X-Own')).toBeNull()
  expect(screen.queryByLabelText('New header')).toBeNull()
  await press('Save')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(calls).toEqual([
    ['update', 'mail'],
    ['set-secret', 'header', 'X-Team', 'blue'],
  ])
})

test('a server that lets in nobody unknown offers the sign-in', async () => {
  servers = [server('mail', { connectionStatus: 'error', lastError: 'Unauthorized (HTTP 401)' })]
  open('/open/mail')
  await press('Sign in')
  await screen.findByText('Connected')
  expect(calls).toEqual([['update', 'mail'], ['sign-in'], ['test']])
  expect(servers).toMatchObject([{ authType: 'oauth' }])
})

test('a header without a value isn’t saved, and one that was removed is forgotten', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  servers = [server('mail', { authType: 'headers', secretHeaderKeys: ['X-Old', 'X-Kept'] })]
  open('/edit/mail')
  await press('Remove X-Old')
  await write('New header', 'X-New')
  await press('Save')
  expect(document.activeElement).toBe(await screen.findByLabelText('X-New'))
  expect(calls).toEqual([])
  await write('X-New', 'secret')
  await press('Save')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(calls).toEqual([
    ['update', 'mail'],
    ['clear-secret', 'header', 'X-Old'],
    ['set-secret', 'header', 'X-New', 'secret'],
  ])
})

test('people sign in before a connection is tested, hear why they aren’t let in, and sign out', async () => {
  servers = [server('calendar', { authType: 'oauth' })]
  open('/open/calendar')
  refusal = 'Authorization was denied: access_denied'
  await press('Connect')
  await screen.findByText('Not signed in')
  await press('Show details')
  screen.getByText(refusal)
  refusal = undefined
  await press('Connect')
  await screen.findByText('Connected')
  await press('Disconnect')
  await screen.findByRole('button', { name: 'Connect' })
  screen.getByText('Not tested')
  expect(calls).toEqual([['sign-in'], ['test'], ['sign-out']])
})

test('who closed the browser stops waiting, and begins anew', async () => {
  servers = [server('calendar', { authType: 'oauth' })]
  open('/open/calendar')
  isBrowserClosed = true
  await press('Connect')
  // Its card offers it, too.
  const dialog = () => within(screen.getByRole('dialog'))
  const stop = await dialog().findByRole('button', { name: 'Stop waiting' })
  expect(dialog().queryByText('Not tested')).toBeNull()
  stop.focus()
  fireEvent.click(stop)
  const connect = await screen.findByRole('button', { name: 'Connect' })
  await waitFor(() => expect(document.activeElement).toBe(connect))
  dialog().getByText('Not tested')

  // They may also leave, and come back to it.
  await press('Connect')
  await dialog().findByRole('button', { name: 'Stop waiting' })
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' })
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  screen.getByText('Waiting for browser…')
  await press('calendar')
  await screen.findByRole('dialog')
  await dialog().findByRole('button', { name: 'Stop waiting' })
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' })
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await press('Stop waiting')
  await screen.findByText('Not tested')

  await press('calendar')
  isBrowserClosed = false
  await press('Connect')
  await screen.findByText('Connected')
  expect(screen.queryByRole('button', { name: 'Stop waiting' })).toBeNull()
})

test('tools that are switched off are stored together, at the latest when the server is closed', async () => {
  servers = [server('mail', { cachedTools: [tool('read'), tool('send')] })]
  const router = open('/open/mail')
  await press('Disable all')
  fireEvent.click(screen.getByRole('checkbox', { name: 'read' }))
  await screen.findByText(/1 of 2 tools/)
  expect(calls).toEqual([])
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' })
  await waitFor(() => expect(calls).toEqual([['tools', ['send']]]))
  expect(router.state.location.pathname).toBe('/extensions/connectors')
})

test('tools that could not be switched off are on', async () => {
  servers = [server('mail', { cachedTools: [tool('read')] })]
  refusal = 'The disk is full'
  vi.spyOn(console, 'error').mockReturnValue()
  open('/open/mail')
  const read = await screen.findByRole<HTMLInputElement>('checkbox', { name: 'read' })
  fireEvent.click(read)
  expect(read.checked).toBe(false)
  await waitFor(() => expect(read.checked).toBe(true))
})

test('a server that is switched off keeps how it was used, and can be deleted', async () => {
  servers = [server('mail', { activation: 'auto' })]
  open('/open/mail')
  await choose('Off')
  await waitFor(() => expect(servers[0]).toMatchObject({ enabled: false, activation: 'auto' }))
  // Its card has one, too.
  fireEvent.click(within(screen.getByRole('dialog')).getByRole('button', { name: 'Delete' }))
  await press('Yes')
  await screen.findByText('No connectors yet')
  expect(useAlertsStore.getState().success, 'Who can’t see the page hears it').toBe('“mail” deleted.')
})

test('a key goes to another host only with a yes, and to another path without a question', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  servers = [server('notes', { authType: 'apiKey', hasApiKey: true })]
  open('/edit/notes')
  await write('Server URL', 'https://other.example/mcp')
  await press('Test connection')
  const question = await screen.findByRole('dialog', { name: 'Send the key to other.example, too?' })
  fireEvent.click(within(question).getByRole('button', { name: 'Cancel' }))
  await waitFor(() => expect(screen.queryByText(/Send the key to/)).toBeNull())
  expect(calls).toEqual([])
  await write('Server URL', 'https://server.example/v2')
  await press('Test connection')
  await waitFor(() => expect(calls.map(([channel]) => channel)).toEqual(['update', 'test']))
  await write('Server URL', 'https://other.example/mcp')
  await press('Test connection')
  await press('Send the key')
  await waitFor(() => expect(calls).toHaveLength(4))
})
