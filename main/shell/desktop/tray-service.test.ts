import { EventEmitter } from 'node:events'
import { join } from 'node:path'
import type { BrowserWindow, Menu, MenuItemConstructorOptions, Tray } from 'electron'
import { expect, test, vi } from 'vitest'
import { quitAsked, TrayService } from './index.ts'

const sent: unknown[] = []
const windows = {
  panelWindow: null as BrowserWindow | null,
  showMainWindow: vi.fn(),
}
const quit = vi.fn()
class FakeTray extends EventEmitter {
  menu: MenuItemConstructorOptions[] = []
  setToolTip = vi.fn()
  setContextMenu = (menu: unknown) => {
    this.menu = menu as MenuItemConstructorOptions[]
  }
  click = (label: string) =>
    this.menu.find((item) => item.label === label)?.click?.(null as never, undefined, null as never)
}

test.each([
  ['win32', 'icon.ico'],
  ['darwin', 'icon.png'],
] as const)('on %s shows %s with a menu in the current language that acts', (platform, file) => {
  let language = 'en'
  const createFromPath = vi.fn(() => ({ setTemplateImage: vi.fn() }) as never)
  const service = new TrayService({
    Tray: FakeTray as unknown as new () => Tray,
    Menu: { buildFromTemplate: (items) => items as unknown as Menu },
    nativeImage: { createFromPath },
    windows,
    quit,
    resources: '/resources',
    platform,
    translate: (key) => `${language} ${key}`,
  })
  const tray = service.setupTray() as unknown as FakeTray
  expect(createFromPath).toHaveBeenCalledWith(join('/resources/assets', file))

  windows.panelWindow = null
  tray.click('en common:tray.panel')
  windows.panelWindow = {
    isDestroyed: () => false,
    webContents: { send: (channel: string) => sent.push(channel) },
  } as unknown as BrowserWindow
  tray.click('en common:tray.panel')
  expect(sent.splice(0)).toEqual(['shell-toggle-panel'])

  language = 'de'
  service.updateMenu()
  windows.showMainWindow.mockClear()
  tray.click('de common:tray.dashboard')
  tray.emit('double-click')
  expect(windows.showMainWindow).toHaveBeenCalledTimes(2)
  quit.mockClear()
  tray.click('de common:tray.quit')
  expect(quit).toHaveBeenCalledOnce()
})

test('whoever works without their hands is asked before Norvanta ends, which only a hand can start', async () => {
  const forceQuit = vi.fn()
  let [isHandsFree, response, questions] = [false, 1, 0]
  const showMessageBox = async () => {
    questions++
    return { response, checkboxChecked: false }
  }
  const quit = () =>
    quitAsked({
      dialog: { showMessageBox },
      windows: { forceQuit },
      isHandsFree: () => isHandsFree,
      translate: (key) => key,
    })
  await quit()
  expect([questions, forceQuit.mock.calls.length]).toEqual([0, 1])
  isHandsFree = true
  await quit()
  expect([questions, forceQuit.mock.calls.length]).toEqual([1, 1])
  response = 0
  await quit()
  expect([questions, forceQuit.mock.calls.length]).toEqual([2, 2])
})
