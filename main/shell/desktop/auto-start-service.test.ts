import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AutoStartService } from './index.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

const registered = (settings: object, { isPackaged = true, ...runtime } = {}) => {
  const setLoginItemSettings = vi.fn()
  const execPath = join(folder, 'app-4.6.1/Norvanta.exe')
  new AutoStartService(
    { getLocalSettings: () => settings },
    { isPackaged, setLoginItemSettings },
    { platform: 'win32', execPath, ...runtime },
  ).setupAutoStart()
  return setLoginItemSettings.mock.calls.flat()
}

test('the start at login follows the setting, which is on unless it was switched off', () => {
  expect(registered({})).toEqual([{ openAtLogin: true }])
  expect(registered({ autoStartOnStartup: false })).toEqual([{ openAtLogin: false }])
  expect(registered({}, { isPackaged: false })).toEqual([])
  expect(registered({}, { windowsStore: true } as object)).toEqual([])
})

test('it names the launcher that outlives updates', () => {
  mkdirSync(join(folder, 'app-4.6.1'))
  const path = join(folder, 'Norvanta.exe')
  writeFileSync(path, '')
  expect(registered({})).toEqual([{ openAtLogin: true, path }])
  expect(registered({}, { platform: 'darwin' } as object)).toEqual([{ openAtLogin: true }])
})
