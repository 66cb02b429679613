import type { Menu, MenuItemConstructorOptions } from 'electron'

interface ApplicationMenuParts {
  readonly Menu: Pick<typeof Menu, 'buildFromTemplate' | 'setApplicationMenu'>
  readonly windows: { showMainWindow(route: string): void }
  readonly quit: () => void
  readonly platform: NodeJS.Platform
  readonly isPackaged: boolean
  readonly translate: (key: string) => string
}

type Item = MenuItemConstructorOptions
const separator: Item = { type: 'separator' }

/**
 * Replaces Electron's own menu, which counts also where nobody sees it: Ctrl+R would load a window anew, and take with
 * it what somebody has written in a form.
 */
export const setApplicationMenu = ({
  Menu,
  windows,
  quit,
  platform,
  isPackaged,
  translate,
}: ApplicationMenuParts): void => {
  const isMac = platform === 'darwin'
  const label = (name: string) => translate(`common:applicationMenu.${name}`)
  const item = (role: NonNullable<Item['role']>, name: string): Item => ({ role, label: label(name) })

  const application: Item = {
    label: 'Norvanta',
    submenu: [
      item('about', 'about'),
      separator,
      {
        label: label('settings'),
        accelerator: 'Command+,',
        click: () => windows.showMainWindow('/settings'),
      },
      separator,
      item('services', 'services'),
      separator,
      item('hide', 'hide'),
      item('hideOthers', 'hideOthers'),
      item('unhide', 'showAll'),
      separator,
      { label: translate('common:tray.quit'), accelerator: 'Command+Q', click: quit },
    ],
  }
  const edit: Item = {
    label: label('edit'),
    submenu: [
      item('undo', 'undo'),
      item('redo', 'redo'),
      separator,
      item('cut', 'cut'),
      item('copy', 'copy'),
      item('paste', 'paste'),
      item('pasteAndMatchStyle', 'pasteAsText'),
      item('delete', 'delete'),
      item('selectAll', 'selectAll'),
    ],
  }
  const view: Item = {
    label: label('view'),
    submenu: [
      item('resetZoom', 'actualSize'),
      item('zoomIn', 'zoomIn'),
      item('zoomOut', 'zoomOut'),
      separator,
      item('togglefullscreen', 'fullScreen'),
      // Only developers see them, in Electron's own words.
      ...(isPackaged ? [] : [separator, { role: 'reload' } as const, { role: 'toggleDevTools' } as const]),
    ],
  }
  const window: Item = {
    label: label('window'),
    role: 'window',
    submenu: [
      item('minimize', 'minimize'),
      ...(isMac ? [item('zoom', 'zoom')] : []),
      item('close', 'close'),
      ...(isMac ? [separator, item('front', 'toFront')] : []),
    ],
  }
  Menu.setApplicationMenu(Menu.buildFromTemplate([...(isMac ? [application] : []), edit, view, window]))
}
