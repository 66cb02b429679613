import type { SystemPreferences, WebContents } from 'electron'
import { expect, test } from 'vitest'
import { forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import { createFakeDesktop } from '../fake-windows.ts'
import type { WindowManagementService } from '../window-management-service.ts'
import { registerWindowRequests } from './window-requests.ts'

const register = (windows: WindowManagementService) => {
  forgetListeners()
  registerWindowRequests(windows, { getTheme: () => 'light' }, 'win32', {} as SystemPreferences)
}

test('a window learns whether keys reach it, and whether they reach any of ours', async () => {
  let focused = ''
  const window = (name: string) => ({
    webContents: { name },
    isDestroyed: () => false,
    isFocused: () => focused === name,
  })
  const windows = {
    mainWindow: window('main'),
    panelWindow: window('panel'),
    commandWindow: null,
    browserWindow: null,
  }
  register(windows as unknown as WindowManagementService)
  const panel = windows.panelWindow.webContents as unknown as WebContents
  const ask = async (name: string) => {
    focused = name
    return [
      await invokeFromPage('shell-is-focused', [], undefined, panel),
      await invokeFromPage('shell-is-any-focused', []),
    ]
  }
  expect(await ask('panel')).toEqual([true, true])
  expect(await ask('main')).toEqual([false, true])
  expect(await ask('')).toEqual([false, false])
})

test('the keyboard goes back to where the first press gave it when a second one that doesn’t count takes it', async () => {
  const desktop = createFakeDesktop()
  register(desktop.service)
  const main = desktop.createMain()
  const panel = desktop.createPanel()
  panel.show()
  Object.assign(main, { isFocused: () => true })
  Object.assign(panel, { isFocused: () => false })
  desktop.app.emit('browser-window-blur', {}, panel)
  desktop.app.emit('browser-window-focus', {}, main)
  const ignore = async () => {
    const before = panel.focused
    sendFromPage('shell-press-ignored', [200], undefined, main.webContents as unknown as WebContents)
    await new Promise(setImmediate)
    return panel.focused - before
  }
  expect(await ignore(), 'the first press left it here').toBe(0)
  desktop.app.emit('browser-window-blur', {}, main)
  desktop.app.emit('browser-window-blur', {}, panel)
  desktop.app.emit('browser-window-focus', {}, main)
  expect(await ignore()).toBe(1)
})
