import type { SystemPreferences, WebContents } from 'electron'
import { expect, test } from 'vitest'
import { forgetListeners, invokeFromPage } from '#main/shell/testing'
import type { WindowManagementService } from '../window-management-service.ts'
import { registerWindowRequests } from './window-requests.ts'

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
  forgetListeners()
  registerWindowRequests(
    windows as unknown as WindowManagementService,
    { getTheme: () => 'light' },
    'win32',
    {} as SystemPreferences,
  )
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
