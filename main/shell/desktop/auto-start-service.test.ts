import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { AutoStartService } from './index.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-'))
})
afterEach(() => removeFolder(folder))

interface Computer {
  isPackaged?: boolean
  platform?: NodeJS.Platform
  windowsStore?: boolean
  /** Whether the Task Manager lets the application start, once it is registered. */
  isLetStart?: boolean
}

/** What is registered with these settings. */
const registered = (settings: object, computer: Computer = {}) => {
  const { isPackaged = true, platform = 'win32', windowsStore, isLetStart } = computer
  const setLoginItemSettings = vi.fn()
  const launchItems = isLetStart === undefined ? [] : [{ enabled: isLetStart }]
  new AutoStartService(
    { getLocalSettings: () => settings },
    { isPackaged, setLoginItemSettings, getLoginItemSettings: () => ({ launchItems }) as never },
    { platform, execPath: join(folder, 'app-4.6.1/Norvanta.exe'), windowsStore },
  ).setupAutoStart()
  return setLoginItemSettings.mock.calls.flat()
}

test('the start at login follows the setting, which is on unless it was switched off', () => {
  expect(registered({})).toEqual([{ openAtLogin: true, enabled: true }])
  expect(registered({ autoStartOnStartup: false })).toEqual([{ openAtLogin: false, enabled: true }])
  expect(registered({}, { isPackaged: false })).toEqual([])
  expect(registered({}, { windowsStore: true })).toEqual([])
})

test('what was switched off in the Task Manager stays off', () => {
  expect(registered({}, { isLetStart: false })).toEqual([{ openAtLogin: true, enabled: false }])
  expect(registered({}, { isLetStart: true })).toEqual([{ openAtLogin: true, enabled: true }])
})

test('the launcher that outlives updates is registered', () => {
  mkdirSync(join(folder, 'app-4.6.1'))
  const path = join(folder, 'Norvanta.exe')
  writeFileSync(path, '')
  expect(registered({})).toMatchObject([{ path }])
  expect(registered({}, { platform: 'darwin' })[0]).not.toHaveProperty('path')
})
