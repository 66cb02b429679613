import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ANSWER_TIMEOUT_MS } from './behaviour/follow-navigation.ts'
import { REVIVE_PAUSE_MS } from './behaviour/revive-page.ts'
import { createFakeDesktop, PANEL_ROUTE } from './fake-windows.ts'

const page = 'norvanta-app://app/'
const signInPage = 'https://id.example/signin?client_id=1'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('closing the main window beside a panel minimises it; closing it again ends the application', () => {
  const { service, app, createMain, createPanel } = createFakeDesktop()
  const main = createMain()
  const panel = createPanel()
  main.close()
  expect([main.destroyed, main.minimized, app.quits]).toEqual([false, true, 0])
  main.close()
  expect([main.destroyed, panel.destroyed, app.quits]).toEqual([true, true, 1])
  expect([service.mainWindow, service.panelWindow]).toEqual([null, null])
})

test('the first window shows itself with its page, or without one that stays away', () => {
  for (const comes of [true, false]) {
    const { service, createMain } = createFakeDesktop()
    const main = createMain()
    service.showDrawnMainWindow()
    vi.advanceTimersByTime(2000)
    expect(main.shown).toBe(false)
    if (comes) main.emit('ready-to-show')
    else vi.advanceTimersByTime(2000)
    expect(main.shown).toBe(true)
  }
})

test('while the application ends, the main window closes at once', () => {
  const { service, createMain, createPanel } = createFakeDesktop()
  const main = createMain()
  createPanel()
  service.setQuitting(true)
  main.close()
  expect(main.destroyed).toBe(true)
})

test('closing the panel ends the application, except during a sign-out', () => {
  const { service, app, createMain, createPanel } = createFakeDesktop()
  const main = createMain()
  const closing = vi.fn()
  service.panelWindowCloseHandlers.push(closing)

  createPanel()
  service.setSigningOut(true)
  service.closeAllWindows(false)
  expect([main.destroyed, app.quits, closing.mock.calls.length]).toEqual([false, 0, 1])

  // The next panel ends the sign-out.
  createPanel().close()
  expect([app.quits, closing.mock.calls.length]).toEqual([1, 2])
})

test('held keys are let go even when another callback of the closing panel fails', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { service, createPanel } = createFakeDesktop()
  const releaseKeys = vi.fn()
  service.panelWindowCloseHandlers.push(() => {
    throw new Error('No sound device')
  }, releaseKeys)
  createPanel().close()
  expect(releaseKeys).toHaveBeenCalledOnce()
})

test('a panel that shows the route is only brought forward, another route is loaded', async () => {
  const { service, createMain, createPanel } = createFakeDesktop()
  const main = createMain()
  const panel = createPanel()
  const { loads } = panel.webContents
  await expect.poll(() => loads).toEqual([`${page}#${PANEL_ROUTE}`])

  service.createPanelWindow('panel')
  expect([panel.focused, loads.length, main.focused]).toEqual([1, 1, 0])
  service.createPanelWindow('/overlay/devices/8/panel?refocusMain=true')
  expect([panel.focused, loads.length, main.focused]).toEqual([2, 2, 1])
})

test('a panel that comes by itself lets clicks pass, and leaves the keyboard where it is', () => {
  const { service, createMain, createPanel } = createFakeDesktop()
  const main = createMain()
  const ready = vi.fn()
  service.panelReadyHandlers.push(ready)
  const panel = createPanel(`${PANEL_ROUTE}&refocusMain=true`)
  expect(panel.state.setIgnoreMouseEvents).toEqual([true])
  expect(panel.state.setAlwaysOnTop).toEqual([true, 'screen-saver'])
  panel.emit('ready-to-show')
  expect([panel.isActive, panel.focused, main.focused]).toEqual([false, 0, 0])
  expect(ready).toHaveBeenCalledOnce()
})

test('the panel stays docked when the screen changes, and lets go of the screen when it closes', () => {
  const { createPanel, display, screen } = createFakeDesktop()
  const panel = createPanel()
  expect(panel.state.setBounds).toEqual([{ x: 1470, y: 0, width: 450, height: 1040 }])
  display.workArea = { x: 0, y: 0, width: 1280, height: 680 }
  screen.emit('display-metrics-changed')
  expect(panel.state.setBounds).toEqual([{ x: 830, y: 0, width: 450, height: 680 }])
  panel.close()
  expect(screen.eventNames().flatMap((name) => screen.listeners(name))).toEqual([])
})

const signIn = () => {
  const desktop = createFakeDesktop()
  const main = desktop.createMain()
  main.webContents.emit('did-navigate-in-page', {}, `${page}#/login`, true)
  main.webContents.emit('did-start-navigation', {
    url: signInPage,
    isMainFrame: true,
    isSameDocument: false,
  })
  return { ...desktop, main }
}

test('a sign-in page that fails leads back to the landing, which is told once why', () => {
  const { service, main } = signIn()
  main.webContents.url = signInPage
  main.webContents.emit('did-fail-load', {}, -201, 'ERR_CERT_DATE_INVALID', signInPage, true)
  expect(main.webContents.loads.at(-1)).toBe(`${page}#/login`)
  expect(service.takeSignInFailure()).toEqual({ host: 'id.example', reason: 'certificate' })
  expect(service.takeSignInFailure()).toBeNull()
})

test('a sign-in page without an answer counts as failed, one that answered does not', () => {
  const { service, main } = signIn()
  vi.advanceTimersByTime(ANSWER_TIMEOUT_MS - 1)
  expect(service.takeSignInFailure()).toBeNull()
  vi.advanceTimersByTime(1)
  // The landing is still there, waiting for the way out: only a fresh one asks what happened.
  expect(main.webContents.reloads).toBe(1)
  expect(service.takeSignInFailure()).toEqual({ host: 'id.example', reason: 'network' })

  const answered = signIn()
  answered.main.webContents.emit('did-navigate', {}, signInPage)
  vi.advanceTimersByTime(2 * ANSWER_TIMEOUT_MS)
  expect(answered.service.takeSignInFailure()).toBeNull()
})

test.each([
  ['an aborted load', -3, signInPage, true],
  ['our own page', -6, `${page}#/login`, true],
  ['a frame inside the page', -105, signInPage, false],
])('%s leaves no failure behind', (_name, code, url, isMainFrame) => {
  const { service, main } = signIn()
  main.webContents.emit('did-fail-load', {}, code, 'ERR', url, isMainFrame)
  expect(service.takeSignInFailure()).toBeNull()
})

test('an outside page that fails elsewhere than at the sign-in is no matter of the landing', () => {
  const { service, main } = signIn()
  main.webContents.emit('did-navigate-in-page', {}, `${page}#/settings`, true)
  main.webContents.url = signInPage
  main.webContents.emit('did-fail-load', {}, -105, 'ERR_NAME_NOT_RESOLVED', signInPage, true)
  expect(main.webContents.loads.at(-1)).toBe(`${page}#/settings`)
  expect(service.takeSignInFailure()).toBeNull()
})

test.each([
  ['ERR_FAILED', 1],
  // A link to the application took its place.
  ['ERR_ABORTED', 0],
])('a first page that ends with %s is loaded again %i times', async (code, reloads) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { webContents } = createFakeDesktop(Object.assign(new Error(code), { code })).createMain()
  await vi.advanceTimersByTimeAsync(0)
  expect(webContents.reloads).toBe(reloads)
})

test('new windows: the web goes to the browser, our own routes to their windows, the rest nowhere', () => {
  const { service, created, opened, createMain } = createFakeDesktop()
  const main = createMain()
  main.webContents.url = `${page}#/`
  const open = (url: string) => main.webContents.openWindow({ url })

  expect(open('https://norvanta.example/')).toEqual({ action: 'deny' })
  expect(opened).toEqual(['https://norvanta.example/'])
  open('file:///C:/Windows/System32/calc.exe#panel')
  main.webContents.url = signInPage
  open(`${page}#${PANEL_ROUTE}`)
  expect(created).toHaveLength(1)
  main.webContents.url = `${page}#/`
  open(`${page}#${PANEL_ROUTE}`)
  expect(service.panelWindow).not.toBeNull()
  open(`${page}#/command-feed?noToolbar=true`)
  expect(service.commandWindow).not.toBeNull()
})

test('links in the panel lead to the browser or into the main window, never to a new window', () => {
  const { opened, createMain, createPanel } = createFakeDesktop()
  const main = createMain()
  const panel = createPanel()
  panel.webContents.openWindow({ url: 'https://norvanta.example/' })
  expect(opened).toEqual(['https://norvanta.example/'])
  expect(panel.webContents.openWindow({ url: 'file:///etc/passwd' })).toEqual({ action: 'deny' })
  expect(main.webContents.sent).toEqual([])
  expect(panel.webContents.openWindow({ url: `${page}#/settings` })).toEqual({ action: 'deny' })
  expect(main.webContents.sent).toEqual([['shell-navigate', '/settings']])
})

test('the command feed never takes part in clicks or focus, and follows its settings and the screen', () => {
  const { service, last, createMain, created, display, screen } = createFakeDesktop()
  const main = createMain()
  service.createCommandWindow()
  service.createCommandWindow()
  expect(created).toHaveLength(2)
  const feed = last()
  expect(feed.options).toMatchObject({ x: 1520, y: 720, width: 400, height: 320, focusable: false })
  expect(feed.state.setIgnoreMouseEvents).toEqual([true])

  display.workArea = { x: 0, y: 0, width: 1280, height: 680 }
  screen.emit('display-removed')
  expect([feed.state.setPosition, main.focused]).toEqual([[880, 360], 0])
  display.workArea = { x: 0, y: 0, width: 1920, height: 1040 }

  service.moveCommandOverlayWindow({ commandOverlayPosition: 'top-right', commandOverlayWidth: 500 })
  expect([feed.state.setOpacity, feed.state.setPosition, main.focused]).toEqual([[0.7], [1420, 0], 0])
})

test('the in-app browser tells its owner when it comes, changes and goes', () => {
  const { service, last } = createFakeDesktop()
  const events: string[] = []
  service.onBrowserWindowCreated = () => events.push('created')
  service.onBrowserWindowFocus = () => events.push('focus')
  service.onBrowserWindowResize = () => events.push('resize')
  service.onBrowserWindowClosed = () => events.push('closed')
  service.createBrowserWindow({ show: false })
  const browser = last()
  browser.emit('ready-to-show')
  expect(service.isBrowserWindowVisible()).toBe(false)
  service.createBrowserWindow()
  expect(service.isBrowserWindowVisible()).toBe(true)
  browser.emit('focus')
  browser.emit('resize')
  browser.close()
  expect(events).toEqual(['created', 'focus', 'resize', 'closed'])
  expect(service.isBrowserWindowVisible()).toBe(false)
})

test('a window can be hidden in its place and brought back', () => {
  const { service, createMain } = createFakeDesktop()
  const main = createMain()
  const { mainWindow } = service
  if (!mainWindow) throw new Error('No main window')
  service.toggleWindowVisibility(mainWindow)
  expect(main.state).toMatchObject({ setOpacity: [0], setIgnoreMouseEvents: [true], setFocusable: [false] })
  service.toggleWindowVisibility(mainWindow)
  expect(main.state).toMatchObject({
    setOpacity: [1],
    setIgnoreMouseEvents: [false],
    setFocusable: [true],
    setVisibleOnAllWorkspaces: [false],
  })
})

test('a page whose process ended comes back, yet never in a tight circle', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { webContents } = createFakeDesktop().createPanel()
  const crash = (reason: string) => webContents.emit('render-process-gone', {}, { reason, exitCode: 1 })
  crash('clean-exit')
  vi.advanceTimersByTime(REVIVE_PAUSE_MS)
  expect(webContents.reloads).toBe(0)
  crash('crashed')
  vi.advanceTimersByTime(0)
  // Setting the computer's clock back doesn't make the pause longer.
  vi.setSystemTime(Date.now() - 86_400_000)
  crash('oom')
  vi.advanceTimersByTime(REVIVE_PAUSE_MS - 1)
  expect(webContents.reloads).toBe(1)
  vi.advanceTimersByTime(1)
  expect(webContents.reloads).toBe(2)
})

test('what a page catches reaches the log, and what it reports itself does so once', () => {
  const [errors, warnings] = [vi.spyOn(console, 'error'), vi.spyOn(console, 'warn')]
  for (const spy of [errors, warnings]) spy.mockReturnValue()
  const { webContents } = createFakeDesktop().createPanel()
  for (const [level, message] of [
    ['error', 'The camera could not start: NotReadableError'],
    ['warning', 'No voice model'],
    ['info', 'Hello'],
    ['error', 'Uncaught (in promise) Error: reported'],
  ])
    webContents.emit('console-message', { level, message })
  expect([errors.mock.calls, warnings.mock.calls]).toEqual([
    [['[Page]:', 'The camera could not start: NotReadableError']],
    [['[Page]:', 'No voice model']],
  ])
})

test('a panel that hangs is loaded again, but not one that is only held up for a while', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { webContents } = createFakeDesktop().createPanel()
  await vi.advanceTimersByTimeAsync(100_000)
  webContents.isHanging = true
  await vi.advanceTimersByTimeAsync(60_000)
  expect(webContents.reloads).toBe(0)
  await vi.advanceTimersByTimeAsync(40_000)
  expect(webContents.reloads).toBe(1)
  await vi.advanceTimersByTimeAsync(200_000)
  expect(webContents.reloads).toBe(1)
})

test.each([
  ['=', {}, 1],
  ['+', {}, 1],
  ['-', {}, -1],
  ['0', {}, 0],
  ['=', { alt: true }, 5],
  ['a', {}, 5],
])('Ctrl with "%s" and %o zooms the page', (key, modifiers, expected) => {
  const { webContents } = createFakeDesktop().createMain()
  webContents.zoomLevel = expected === 5 ? 5 : 0
  const input = { type: 'keyDown', key, control: true, alt: false, meta: false, ...modifiers }
  webContents.emit('before-input-event', { preventDefault: () => undefined }, input)
  expect(webContents.zoomLevel).toBe(expected)
})
