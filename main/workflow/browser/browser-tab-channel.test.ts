import { EventEmitter } from 'node:events'
import type { Dialog, Input, Session } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import { offerToClearData } from './clear-data.ts'
import { registerBrowserRequests } from './requests.ts'
import { createFakeBrowser, type FakePage } from './testing.ts'

const site = (name: string | number) => `https://${name}.example/`

let browser: ReturnType<typeof createFakeBrowser>
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  browser = createFakeBrowser()
})
afterEach(() => {
  vi.useRealTimers()
})

/** The page wants to open a tab, and gets time for it. */
const openFrom = async (page: FakePage, url: string) => {
  expect(page.openWindow({ url })).toEqual({ action: 'deny' })
  await vi.advanceTimersByTimeAsync(500)
}

test('pages that are opened take the place of all others, and those that are there already stay', () => {
  const { tabs, urls, active } = browser
  tabs.createTab()
  const kept = tabs.createTab(site('b'))
  tabs.restoreTabs([` ${site('a')}`, site('b'), site('a'), 'file:///etc/passwd'], site('b'))
  expect(urls()).toEqual([site('b'), site('a')])
  expect(active()?.tabId).toBe(kept)

  tabs.restoreTabs(['norvanta-app://app/'], 'about:blank')
  expect(urls()).toHaveLength(2)
  tabs.restoreTabs(
    Array.from({ length: 12 }, (_, number) => site(number)),
    site('late'),
  )
  expect(urls()).toEqual(Array.from({ length: 10 }, (_, number) => site(number)))
  expect(active()?.url).toBe(site(0))
})

test('a letter that somebody has begun stays open when the assistant shows its pages', () => {
  const { tabs, urls, pageOf } = browser
  const letter = pageOf(tabs.createTab(site('letter')))
  letter.emit('before-input-event', {}, { type: 'keyDown', key: 'a' })
  tabs.createTab(site('read'))
  tabs.restoreTabs([site('result')])
  expect(urls()).toEqual([site('letter'), site('result')])
})

test('there is always a tab: the last one to close leaves a home tab, which becomes a page when it is used', () => {
  const { tabs, active, pageOf, created } = browser
  const only = tabs.createTab(site('a'))
  pageOf(only).close()
  expect(tabs.listTabs()).toMatchObject([{ url: '', isHome: true, isMuted: true }])
  const home = active()?.tabId ?? ''
  expect(tabs.getWebContents(home)).toBeUndefined()

  tabs.navigateTab(home, 'file:///etc/passwd')
  expect(active()?.isHome).toBe(true)
  tabs.navigateTab(home, 'some words')
  expect(active()).toMatchObject({ tabId: home, url: 'https://search.example/search?q=some%20words' })
  expect(created[0]?.children).toMatchObject([{ bounds: { x: 0, y: 84, width: 1200, height: 716 } }])
})

test('an address that is sent off before the strip knows of a new tab leaves the old one alone', () => {
  forgetListeners()
  const { tabs, windows, urls } = browser
  const parts = { tabs, windows, dialog: {}, focusedWindow: () => null }
  registerBrowserRequests(parts as unknown as Parameters<typeof registerBrowserRequests>[0])
  const old = tabs.createTab(site('letter'))
  tabs.createTab()
  sendFromPage('browser-navigate', [{ tabId: old, input: site('new') }])
  expect(urls()).toEqual([site('letter'), site('new')])
})

test('whoever writes in a page has made the tab theirs, until it shows another page', () => {
  const { tabs, created, pageOf } = browser
  const press = (page: EventEmitter | undefined, key: string, held = {}) =>
    page?.emit('before-input-event', { preventDefault: () => undefined }, { type: 'keyDown', key, ...held })
  const writings: [string, object?][] = [
    ['a'],
    ['Process'],
    ['v', { control: true }],
    ['@', { control: true, alt: true }],
  ]
  for (const [key, held] of writings) {
    const tab = tabs.createTab(site('new'))
    press(pageOf(tab), key, held)
    expect(tabs.isWrittenIn(tab), key).toBe(true)
    tabs.navigateTab(tab, site('next'))
    expect(tabs.isWrittenIn(tab)).toBe(false)
  }
  const [read, written] = ['read', 'written'].map((name) => tabs.createTab(site(name)))
  if (!read || !written) throw new Error('A tab is missing')
  for (const key of ['Tab', 'PageDown', 'Enter']) press(pageOf(read), key)
  press(pageOf(read), 'c', { control: true })
  tabs.activateTab(read)
  press(created[0]?.webContents, 'n')
  expect(tabs.isWrittenIn(read), 'an address is no part of the page').toBe(false)

  tabs.activateTab(written)
  press(pageOf(written), 'n')
  if (created[0]) created[0].isActive = false
  tabs.openTab(site('found'))
  expect(tabs.getActiveTabId()).toBe(written)
  tabs.activateTab(read)
  expect(tabs.openTab(site('more'))).toBe(tabs.getActiveTabId())
})

test('a web page stays on the web', async () => {
  const { tabs, urls, pageOf } = browser
  const page = pageOf(tabs.openTab(site('a')))
  const addresses = [
    site('b'),
    'file:///etc/passwd',
    'norvanta-app://app/',
    'norvanta://authcallback',
    'data:,',
  ]
  for (const url of addresses) {
    const isWeb = url === site('b')
    expect(page.tries('will-navigate', url)).toBe(isWeb)
    expect(page.tries('will-redirect', url)).toBe(isWeb)
    await openFrom(page, url)
  }
  expect(urls()).toEqual([site('a'), site('b')])
  expect(() => tabs.openTab('file:///etc/passwd')).toThrow('only web addresses')
})

test('people are asked where to put a file when they want one, see the browser and have no other question', async () => {
  const { tabs, windows, sessionEvents, pageOf } = browser
  /** What becomes of a file that the page offers, and how its question is answered. */
  const offer = (page: FakePage, isPressed = false) => {
    const preventDefault = vi.fn()
    const item = Object.assign(new EventEmitter(), {
      hasUserGesture: () => isPressed,
      getSavePath: () => '',
    })
    sessionEvents.emit('will-download', { preventDefault }, item, page)
    return { isAsked: preventDefault.mock.calls.length === 0, answer: () => item.emit('done') }
  }
  const page = pageOf(tabs.openTab(site('a')))
  expect(offer(page, true).isAsked).toBe(false)
  windows.isVisible = true
  expect(offer(page).isAsked, 'a page that nobody has pressed anything in').toBe(false)
  const first = offer(page, true)
  expect([first.isAsked, offer(page, true).isAsked]).toEqual([true, false])
  first.answer()

  page.isPressed = true
  page.tries('will-navigate', site('thanks'))
  await vi.advanceTimersByTimeAsync(0)
  page.emit('did-navigate')
  const second = offer(page)
  expect(second.isAsked, 'a download that begins on the next page').toBe(true)
  second.answer()
  expect(offer(page).isAsked).toBe(false)
})

test('a page that opens a tab shows it only where nobody works in another one', async () => {
  const { tabs, created, urls, pageOf, active } = browser
  const behind = pageOf(tabs.createTab(site('behind')))
  const front = pageOf(tabs.createTab(site('front')))
  const before = front.focused
  await openFrom(behind, site('advert'))
  expect([active()?.url, front.focused]).toEqual([site('front'), before])
  await openFrom(front, site('wanted'))
  expect(active()?.url).toBe(site('wanted'))
  if (created[0]) created[0].isActive = false
  await openFrom(behind, site('found'))
  expect(active()?.url).toBe(site('found'))

  tabs.closeTab(tabs.listTabs()[0]?.tabId ?? '')
  await openFrom(behind, site('late'))
  expect(urls()).toEqual(['front', 'advert', 'wanted', 'found'].map(site))
})

test('a page opens tabs one by one, ten at most, and none before somebody has pressed something in it', async () => {
  const { tabs, created, urls, pageOf, active } = browser
  const first = pageOf(tabs.createTab(site('flood')))
  if (created[0]) created[0].isActive = false
  first.isPressed = false
  await openFrom(first, site('early'))
  expect(urls()).toHaveLength(1)
  first.isPressed = true
  for (let press = 0; press < 5; press++) first.openWindow({ url: site('hand') })
  await vi.advanceTimersByTimeAsync(500)
  expect(urls()).toHaveLength(2)

  const hand = pageOf(tabs.getActiveTabId() ?? '')
  for (let number = 0; number < 30; number++)
    for (const page of [first, hand]) await openFrom(page, site(number))
  expect(urls()).toHaveLength(11)
  expect(active()?.url).toBe(site(29))
  tabs.createTab(site('own'))
  expect(urls()).toHaveLength(12)

  const last = tabs.listTabs()[10]?.tabId ?? ''
  tabs.activateTab(last)
  const letter = pageOf(last)
  letter.emit('before-input-event', {}, { type: 'keyDown', key: 'a' })
  await openFrom(first, site('next'))
  expect([letter.getURL(), urls().length], 'what somebody has written there stays').toEqual([site(29), 12])
})

test('the name in front of an address never passes for the site', () => {
  const { tabs, active } = browser
  tabs.createTab('https://accounts.google.com:x@evil.example/')
  expect(active()?.url).toBe(site('evil'))
})

test('each person has a session of their own, and finds nothing open of the one before', () => {
  const { tabs, windows, created, pageOf } = browser
  tabs.setUser('ada')
  const page = pageOf(tabs.openTab(site('a')))
  tabs.setUser('ada')
  expect(created[0]?.children).toMatchObject([{ partition: 'persist:norvanta-browser-ada' }])

  tabs.setUser('bob')
  expect([page.isDead, windows.browserWindow?.isGone, tabs.listTabs()]).toEqual([true, true, []])
  tabs.openTab(site('a'))
  expect(created[1]?.children).toMatchObject([{ partition: 'persist:norvanta-browser-bob' }])
})

test('a page that the assistant opens takes the keyboard from nobody, in the window or elsewhere', () => {
  const { tabs, created, pageOf, windows, active } = browser
  windows.createBrowserWindow()
  const window = created[0]
  if (!window) throw new Error('There is no window')
  window.isActive = false
  const page = pageOf(tabs.openTab(site('a')))
  expect(page.focused).toBe(0)
  window.isActive = true
  window.emit('focus')
  window.emit('focus')
  expect(page.focused).toBe(1)

  const other = pageOf(tabs.openTab(site('b')))
  expect([active()?.url, other.focused, other.getURL()]).toEqual([site('a'), 0, site('b')])
})

test('a page whose process ends is loaded again when somebody is there, and never holds them fast', async () => {
  const { tabs, created, pageOf, active } = browser
  const page = pageOf(tabs.createTab(site('a')))
  const window = created[0]
  if (!window) throw new Error('There is no window')
  const crash = async () => {
    page.hasCrashed = true
    page.emit('render-process-gone')
    await new Promise(setImmediate)
    return page.reloads
  }
  window.isActive = false
  expect(await crash()).toBe(0)
  window.isActive = true
  window.emit('focus')
  expect([page.reloads, window.webContents.focused]).toEqual([1, 1])
  page.hasCrashed = false
  const before = page.focused
  page.emit('did-navigate')
  expect(page.focused).toBe(before + 1)
  expect(await crash()).toBe(1)
  expect([window.webContents.focused, active()?.problem, window.children]).toEqual([2, 'ended', []])
})

test('a page that held Norvanta up is gone until somebody loads it again', async () => {
  const { tabs, created, pageOf, active, ended } = browser
  const tabId = tabs.createTab(site('a'))
  const page = pageOf(tabId)
  page.hasCrashed = true
  ended.add(page)
  page.emit('render-process-gone')
  await new Promise(setImmediate)
  expect([active()?.problem, page.reloads, created[0]?.children]).toEqual(['heldUp', 0, []])
  tabs.reloadTab(tabId)
  page.hasCrashed = false
  page.emit('did-navigate')
  expect([active()?.problem, page.reloads, created[0]?.children.length]).toEqual([undefined, 1, 1])
})

test('a page is silent until somebody wants to hear it, and again when nobody sees it', () => {
  const { tabs, created, pageOf } = browser
  const tabId = tabs.openTab(site('a'))
  const state = () => tabs.listTabs()[0]
  pageOf(tabId).emit('media-started-playing')
  expect(state()).toMatchObject({ isPlayingAudio: true, isMuted: true })
  tabs.toggleTabAudio(tabId)
  expect(state()?.isMuted).toBe(false)
  created[0]?.emit('hide')
  expect(state()?.isMuted).toBe(true)
  pageOf(tabId).emit('did-start-loading')
  expect(state()?.isPlayingAudio).toBe(false)
})

test('a key that is held closes one tab, and keys of the page reach it', () => {
  const { tabs, urls } = browser
  for (const name of ['a', 'b', 'c']) tabs.createTab(site(name))
  const press = (key: string, isAutoRepeat = false) =>
    tabs.handleShortcut({ type: 'keyDown', key, control: true, isAutoRepeat } as Input)
  expect([press('w'), press('w', true), press('c')]).toEqual([true, true, false])
  expect(urls()).toEqual([site('a'), site('b')])
  press('Tab')
  expect(tabs.listTabs()[0]?.tabId).toBe(tabs.getActiveTabId())
})

test('the menu of a tab offers what makes sense for it', () => {
  const { tabs, menus } = browser
  const menuOf = (tabId: string) => {
    tabs.showTabContextMenu(tabId)
    const items = menus.at(-1) ?? []
    return items.filter(({ enabled }) => enabled).map(({ label }) => label)
  }
  const always = ['New tab', 'Close tab']
  const home = tabs.createTab()
  expect(menuOf(home)).toEqual(always)
  const page = tabs.createTab(site('a'))
  expect(menuOf(home)).toEqual([
    'New tab',
    'Open all tabs in default browser',
    'Close tab',
    'Close other tabs',
    'Close tabs to the right',
  ])
  expect(menuOf(page)).toEqual([
    'New tab',
    'Reload',
    'Duplicate tab',
    'Open in default browser',
    'Open all tabs in default browser',
    'Close tab',
    'Close other tabs',
  ])
})

test('the strip hears which tab is in front after it has learnt of all, and data is cleared only when agreed', async () => {
  forgetListeners()
  const { tabs, windows, created, isCleared } = browser
  let answer = { response: 1 }
  const dialog = {
    showMessageBox: async () => {
      // Somebody else may come before there is an answer.
      tabs.setUser('bob')
      return answer
    },
  }
  const parts = { tabs, windows, dialog, focusedWindow: () => null }
  registerBrowserRequests(parts as unknown as Parameters<typeof registerBrowserRequests>[0])
  tabs.setUser('ada')
  const [, second] = [tabs.createTab(site('a')), tabs.createTab()]
  await expect(invokeFromPage('browser-tabs', [])).resolves.toHaveLength(2)
  const heard = created[0]?.told ?? []
  const before = heard.length
  await expect.poll(() => heard.slice(before)).toEqual([['browser-tab-activated', { tabId: second }]])

  await expect(invokeFromPage('browser-clear-data', [])).resolves.toEqual({ cleared: false })
  tabs.setUser('ada')
  answer = { response: 0 }
  expect(isCleared('ada')).toBe(false)
  await expect(invokeFromPage('browser-clear-data', [])).resolves.toEqual({ cleared: true })
  expect([isCleared('ada'), isCleared('bob')]).toEqual([true, false])
})

test('people hear that the data of the browser could not be cleared: they may still be signed in', async () => {
  const told: string[] = []
  const showMessageBox = async ({ message }: { message: string }) => ({ response: told.push(message) - 1 })
  const done = async () => {}
  const failing = () => Promise.reject(new Error('EBUSY'))
  const session = { clearStorageData: failing, clearCache: done, clearAuthCache: done }
  const dialog = { showMessageBox } as unknown as Dialog
  expect(await offerToClearData(session as unknown as Session, dialog, null)).toBe(false)
  expect(told.at(-1)).toBe("The browser's data couldn't be cleared")
})
