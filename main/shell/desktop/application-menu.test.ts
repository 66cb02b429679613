import type { Menu, MenuItemConstructorOptions } from 'electron'
import { expect, test, vi } from 'vitest'
import { i18n } from '#shared/localization'
import { setApplicationMenu } from './application-menu.ts'

const openMenu = (platform: 'win32' | 'darwin', isPackaged: boolean) => {
  const showMainWindow = vi.fn()
  let menu: readonly MenuItemConstructorOptions[] = []
  setApplicationMenu({
    Menu: {
      buildFromTemplate: (template) => template as unknown as Menu,
      setApplicationMenu: (set) => {
        menu = set as unknown as typeof menu
      },
    },
    windows: { showMainWindow },
    quit: vi.fn(),
    platform,
    isPackaged,
    translate: (key) => i18n.t(key),
  })
  const items = menu.flatMap(({ submenu }) => submenu as MenuItemConstructorOptions[])
  return { menu, items, showMainWindow }
}

test.each(['win32', 'darwin'] as const)(
  'only developers can load a window on %s anew, which would lose an open form',
  (platform) => {
    const rolesOf = (isPackaged: boolean) => openMenu(platform, isPackaged).items.map(({ role }) => role)
    expect(rolesOf(false)).toEqual(expect.arrayContaining(['reload', 'toggleDevTools']))
    expect(rolesOf(true).filter((role) => /reload|dev/i.test(role ?? ''))).toEqual([])
    expect(rolesOf(true)).toEqual(expect.arrayContaining(['undo', 'copy', 'paste', 'selectAll', 'zoomIn']))
  },
)

test('on a Mac the settings are where people look for them, in their language', async () => {
  await i18n.changeLanguage('de')
  const { menu, items, showMainWindow } = openMenu('darwin', true)
  expect(menu.map(({ label }) => label)).toEqual(['Norvanta', 'Bearbeiten', 'Darstellung', 'Fenster'])
  const settings = items.find(({ accelerator }) => accelerator === 'Command+,')
  expect(settings?.label).toBe('Einstellungen …')
  settings?.click?.(null as never, undefined, null as never)
  expect(showMainWindow).toHaveBeenCalledWith('/settings')
  await i18n.changeLanguage('en')
})
