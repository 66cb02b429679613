import type { WebContents } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import { createFakeDesktop } from '../fake-windows.ts'
import { registerPanelRequests } from './panel-requests.ts'

let desktop: ReturnType<typeof createFakeDesktop>
let pointer: { x: number; y: number }
const contentsOf = (window: { webContents: unknown }) => window.webContents as WebContents
/** Says it as the page of this window. */
const say = (window: { webContents: unknown }, ...[channel, ...args]: [string, ...unknown[]]) =>
  sendFromPage(channel as 'panel-launch', args as never, undefined, contentsOf(window))

const register = (platform: NodeJS.Platform) => {
  forgetListeners()
  registerPanelRequests({
    windows: desktop.service,
    screen: { getCursorScreenPoint: () => pointer },
    platform,
    ownDeviceId: () => 'computer',
    returnFocus: async (appName) => appName === 'Writer',
  })
}

beforeEach(() => {
  desktop = createFakeDesktop()
  pointer = { x: 0, y: 0 }
  register('linux')
})
afterEach(() => {
  vi.useRealTimers()
})

test('the pointer is told in the coordinates of the page, while it is over the panel', async () => {
  expect(await invokeFromPage('panel-cursor-point', [])).toBeNull()
  const panel = desktop.createPanel()
  Object.assign(panel, { getContentBounds: () => ({ x: 1470, y: 40, width: 450, height: 1040 }) })
  Object.assign(panel.webContents, { getZoomFactor: () => 2 })
  pointer = { x: 1570, y: 240 }
  expect(await invokeFromPage('panel-cursor-point', [])).toEqual({ x: 50, y: 100 })
  pointer = { x: 1469, y: 240 }
  expect(await invokeFromPage('panel-cursor-point', [])).toBeNull()
})

test('Windows isn’t asked to tell of the pointer: the panel learns within a moment that it came', () => {
  vi.useFakeTimers()
  register('win32')
  const panel = desktop.createPanel()
  Object.assign(panel, { getContentBounds: () => ({ x: 1470, y: 40, width: 450, height: 1040 }) })
  Object.assign(panel.webContents, { getZoomFactor: () => 1 })
  say(panel, 'panel-click-through', true)
  expect(panel.state.setIgnoreMouseEvents).toEqual([true])
  const toldAt = (x: number) => {
    pointer = { x, y: 240 }
    vi.advanceTimersByTime(100)
    return panel.webContents.sent.splice(0)
  }
  expect([toldAt(100), toldAt(1570), toldAt(1570)]).toEqual([[], [['panel-pointer-over']], []])
  say(panel, 'panel-click-through', false)
  expect(toldAt(1580)).toEqual([])
})

test('what the panel is told waits until its page listens, and is nothing for the next person', () => {
  const { service } = desktop
  const told: string[] = []
  const tell = (what: string) => service.whenPanelListens(() => told.push(what))
  tell('before there is a panel')
  const panel = desktop.createPanel()
  tell('while its page loads')
  expect(told).toEqual([])
  say(panel, 'panel-listens')
  tell('at once')
  expect(told.splice(0)).toEqual(['before there is a panel', 'while its page loads', 'at once'])

  panel.webContents.navigate(panel.webContents.url)
  tell('while it loads again')
  expect(told).toEqual([])
  say(panel, 'panel-listens')
  expect(told.splice(0)).toEqual(['while it loads again'])

  service.setSigningOut(true)
  panel.close()
  tell('after its end')
  service.setSigningOut(true)
  say(desktop.createPanel(), 'panel-listens')
  expect(told).toEqual([])
})

test('only the panel says when clicks pass it, and what it controls', async () => {
  const main = desktop.createMain()
  const panel = desktop.createPanel()
  say(panel, 'panel-click-through', false)
  say(main, 'panel-click-through', true)
  expect(panel.state.setIgnoreMouseEvents).toEqual([false, undefined])
  // It has to notice when the pointer comes back.
  say(panel, 'panel-click-through', true)
  expect(panel.state.setIgnoreMouseEvents).toEqual([true, { forward: true }])

  say(main, 'panel-device-switched', 'nothing')
  say(panel, 'panel-device-switched', 'console')
  expect(await invokeFromPage('panel-device', [])).toBe('console')
  expect(main.webContents.sent).toEqual([['panel-device-switched', 'console']])
  desktop.service.setSigningOut(true)
  // Its last word may come late.
  desktop.service.panelWindowCloseHandlers.push(() => say(panel, 'panel-device-switched', 'console'))
  panel.close()
  expect(await invokeFromPage('panel-device', [])).toBeNull()
})

test('a folded panel gives the keyboard back that it gets a moment later, unless it was opened again', async () => {
  const panel = desktop.createPanel()
  let isFocused = false
  const blur = vi.fn()
  Object.assign(panel, { isFocused: () => isFocused, blur })
  for (const next of ['panel-click-through', 'panel-focus']) {
    isFocused = false
    say(panel, 'panel-leave')
    say(panel, next, false)
    isFocused = true
    panel.emit('focus')
    await new Promise(setImmediate)
    expect(blur, next).toHaveBeenCalledOnce()
  }
})

test('a launch opens the panel for this computer, and waits until its page takes it', async () => {
  const main = desktop.createMain()
  const launch = { mode: 'control', text: 'jump' } as const
  say(main, 'panel-launch', launch)
  expect(desktop.last().webContents.url).toContain('#/overlay/devices/computer/panel')
  expect(await invokeFromPage('panel-take-launch', [])).toEqual(launch)
  expect(await invokeFromPage('panel-take-launch', [])).toBeNull()

  const panel = desktop.last()
  say(main, 'panel-launch', launch)
  expect(desktop.last()).toBe(panel)
  expect(panel.webContents.sent.at(-1)).toEqual(['panel-launched'])
})

test.each([
  [{ mode: 'control' }, true],
  [{ mode: 'control', startVoice: true }, false],
  [{ mode: 'control', startCamera: true }, false],
  [{ mode: 'control', startVoice: true, dictation: true }, true],
] as const)('a launch with %j gives the panel the keyboard: %s', (launch, takesKeyboard) => {
  const main = desktop.createMain()
  say(main, 'panel-launch', launch)
  const panel = desktop.last()
  panel.emit('ready-to-show')
  expect(panel.isActive).toBe(takesKeyboard)
  panel.isActive = null
  say(main, 'panel-launch', launch)
  expect(panel.isActive).toBe(takesKeyboard)
})
