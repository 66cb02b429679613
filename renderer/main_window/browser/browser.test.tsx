// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ThemeContextLoader } from '#renderer/design-system'
import { FakeBridge } from '#renderer/testing'
import type { BrowserTabState } from '#shared/browser'
import { i18n } from '#shared/localization'
import { BrowserPage } from './browser-page.tsx'
import { sampleTab } from './sample-tab.ts'

setI18n(i18n)

let main: FakeBridge
let isWindowFocused: boolean
beforeEach(() => {
  isWindowFocused = true
})
afterEach(cleanup)

const open = async (...tabs: BrowserTabState[]) => {
  main = new FakeBridge({
    'browser-tabs': () => tabs,
    'browser-create-tab': () => 'new',
    'shell-is-focused': () => isWindowFocused,
  })
  Object.assign(window, { norvanta: main })
  await act(async () => render(<BrowserPage />, { wrapper: ThemeContextLoader }))
}
const tell = (channel: string, payload?: unknown) => act(async () => main.emit(channel, payload))
const tab = (name: string) => screen.getByRole('tab', { name })
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })
const active = () =>
  screen.getAllByRole('tab').find((one) => one.getAttribute('aria-selected') === 'true')?.textContent
const address = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'Search Google or type a URL' })
const told = () => main.sent.splice(0).map(({ channel, args }) => [channel, ...args])

test('the strip follows the main process, and closing the active tab leads to the last one', async () => {
  await open(sampleTab('one'), sampleTab('two'))
  expect(active()).toBe('one')
  await tell('browser-tab-activated', { tabId: 'two' })
  await tell('browser-tab-changed', sampleTab('three'))
  await tell('browser-tab-changed', sampleTab('two', { title: 'Second', canGoBack: true, isLoading: true }))
  expect(screen.getAllByRole('tab').map(({ textContent }) => textContent)).toEqual(['one', 'Second', 'three'])
  expect([active(), address().value]).toEqual(['Second', 'https://two.test/'])
  fireEvent.click(button('Back'))
  fireEvent.click(button('Stop'))
  expect(told()).toEqual([
    ['browser-go-back', 'two'],
    ['browser-stop', 'two'],
  ])
  await tell('browser-tab-closed', { tabId: 'two' })
  expect(active()).toBe('three')
})

test('without tabs only a new one can be opened', async () => {
  await open()
  expect(screen.queryAllByRole('tab')).toEqual([])
  expect(['Back', 'Forward', 'Open in default browser'].map((name) => button(name).disabled)).toEqual([
    true,
    true,
    true,
  ])
  fireEvent.keyDown(address(), { key: 'Enter' })
  expect(told()).toEqual([])
  await act(async () => fireEvent.click(button('New tab')))
  await tell('browser-tab-changed', sampleTab('new', { url: '', title: '' }))
  expect(active()).toBe('New tab')
})

test('what is done to a tab leaves the others alone', async () => {
  await open(sampleTab('one'), sampleTab('two', { isPlayingAudio: true }))
  fireEvent.click(button('Unmute tab'))
  fireEvent.contextMenu(tab('two'))
  fireEvent(tab('two'), new MouseEvent('auxclick', { button: 1, bubbles: true }))
  expect(told()).toEqual([
    ['browser-toggle-audio', 'two'],
    ['browser-tab-menu', 'two'],
    ['browser-close-tab', 'two'],
  ])
  expect(active()).toBe('one')
  fireEvent.click(tab('two'))
  expect(active()).toBe('two')
  expect(told()).toEqual([['browser-activate-tab', 'two']])
})

test('the keyboard goes along the tabs without opening them, and past one that is closed', async () => {
  await open(sampleTab('one'), sampleTab('two'), sampleTab('three'))
  act(() => tab('one').focus())
  const press = (key: string) => {
    fireEvent.keyDown(document.activeElement ?? document.body, { key })
    return document.activeElement?.textContent
  }
  expect(['ArrowLeft', 'ArrowRight', 'End', 'Home', 'ArrowRight'].map(press)).toEqual([
    'three',
    'one',
    'three',
    'one',
    'two',
  ])
  expect(told()).toEqual([])
  expect(press('Delete')).toBe('three')
  expect(told()).toEqual([['browser-close-tab', 'two']])
})

test('an address that is being typed outlasts the page and a look into another program', async () => {
  await open(sampleTab('one'))
  const type = (value: string) => {
    act(() => address().focus())
    fireEvent.change(address(), { target: { value } })
  }
  type('weather')
  await tell('browser-tab-changed', sampleTab('one', { url: 'https://one.test/next' }))
  expect(address().value).toBe('weather')

  isWindowFocused = false
  await act(async () => fireEvent.blur(address()))
  expect(address().value).toBe('weather')

  await act(async () => address().blur())
  expect(address().value).toBe('https://one.test/next')
  type('weather')
  fireEvent.keyDown(address(), { key: 'Enter' })
  expect(told()).toEqual([['browser-navigate', { tabId: 'one', input: 'weather' }]])
  expect(document.activeElement).not.toBe(address())
  await tell('browser-focus-address')
  expect(document.activeElement).toBe(address())
})

test('what is typed before the strip hears of a shortcut goes into the address field, and stays there', async () => {
  await open(sampleTab('one'))
  const press = (key: string, more = {}) => fireEvent.keyDown(document.body, { key, ...more })
  press('Tab')
  press('c', { ctrlKey: true })
  expect(document.activeElement).toBe(document.body)
  press('n')
  expect(document.activeElement).toBe(address())
  fireEvent.change(address(), { target: { value: 'n' } })
  act(() => address().setSelectionRange(1, 1))
  await tell('browser-focus-address')
  await tell('browser-tab-changed', sampleTab('new', { isHome: true, url: '' }))
  await tell('browser-tab-activated', { tabId: 'new' })
  expect([document.activeElement, address().value, address().selectionStart]).toEqual([address(), 'n', 1])

  fireEvent.keyDown(address(), { key: 'Control', ctrlKey: true })
  await tell('browser-focus-address')
  expect(address().selectionStart).toBe(0)

  // After an address was sent a shortcut chooses all again, also one whose keys only the web page hears.
  await act(async () => fireEvent.keyDown(address(), { key: 'Enter' }))
  press('t')
  fireEvent.change(address(), { target: { value: 'tea' } })
  await act(async () => fireEvent.keyDown(address(), { key: 'Enter' }))
  act(() => address().focus())
  fireEvent.change(address(), { target: { value: 'milk' } })
  act(() => address().setSelectionRange(4, 4))
  await tell('browser-focus-address')
  expect(address().selectionStart).toBe(0)
})

test('whoever leaves the address field without an address is in the page again', async () => {
  await open(sampleTab('one'))
  for (const key of ['Escape', 'Enter']) {
    act(() => address().focus())
    fireEvent.change(address(), { target: { value: ' ' } })
    fireEvent.keyDown(address(), { key })
    expect(told()).toEqual([['browser-activate-tab', 'one']])
  }
})

test('a new tab takes what is typed at once', async () => {
  await open(sampleTab('one', { isHome: true, url: '' }))
  const field = screen.getByRole('textbox', { name: /get started/ })
  await waitFor(() => expect(document.activeElement).toBe(field))
  fireEvent.change(field, { target: { value: ' norvanta.com ' } })
  fireEvent.click(button('Go'))
  expect(told()).toEqual([['browser-navigate', { tabId: 'one', input: 'norvanta.com' }]])
})

test('a page that was ended says so in its place, and can be loaded again', async () => {
  await open(sampleTab('one', { problem: 'heldUp' }))
  expect(screen.getByRole('heading', { name: 'Norvanta stopped this page' })).toBeTruthy()
  fireEvent.keyDown(document.activeElement ?? document.body, { key: ' ' })
  expect(told()).toEqual([])
  fireEvent.click(button('Load again'))
  expect(told()).toEqual([['browser-reload', 'one']])
  await tell('browser-tab-changed', sampleTab('one'))
  expect(screen.queryByRole('heading')).toBeNull()
})
