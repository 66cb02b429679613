import { EventEmitter } from 'node:events'
import { app } from '../app/app.ts'
import type { EditCommand } from '../contents/web-contents.ts'
import { eventWith } from '../lib/event.ts'
import { BrowserWindow } from '../windows/browser-window.ts'
import { ShownMenu } from './shown-menu.ts'

export interface MenuItemOptions {
  readonly id?: string
  readonly label?: string
  readonly sublabel?: string
  readonly toolTip?: string
  readonly accelerator?: string
  readonly type?: 'normal' | 'separator' | 'submenu' | 'checkbox' | 'radio'
  readonly role?: string
  readonly enabled?: boolean
  readonly visible?: boolean
  readonly checked?: boolean
  readonly submenu?: readonly MenuItemOptions[] | Menu
  readonly click?: (item: never, window: never, event: never) => void
}

interface PopupOptions {
  readonly window?: BrowserWindow
  readonly x?: number
  readonly y?: number
  readonly callback?: () => void
}

const edit = (command: EditCommand) => (window: BrowserWindow | null) => window?.typedInto.edit(command)

/** What the system's own items do. */
const roles: Readonly<Record<string, (window: BrowserWindow | null) => void>> = {
  undo: edit('undo'),
  redo: edit('redo'),
  cut: edit('cut'),
  copy: edit('copy'),
  paste: edit('paste'),
  delete: edit('delete'),
  selectall: edit('selectAll'),
  about: () => undefined,
  close: (window) => window?.close(),
  minimize: (window) => window?.minimize(),
  quit: () => app.quit(),
  reload: (window) => window?.reload(),
  togglefullscreen: (window) => window?.setFullScreen(!window.isFullScreen()),
}

/** How they are called. */
const labels: Readonly<Record<string, string>> = {
  undo: 'Undo',
  redo: 'Redo',
  cut: 'Cut',
  copy: 'Copy',
  paste: 'Paste',
  delete: 'Delete',
  selectall: 'Select All',
}

export class MenuItem {
  readonly id: string | undefined
  readonly type: string
  readonly role: string | undefined
  readonly accelerator: string | undefined
  readonly submenu: Menu | undefined
  readonly #click: MenuItemOptions['click']
  label: string
  sublabel: string
  toolTip: string
  enabled: boolean
  visible: boolean
  checked: boolean

  constructor(options: MenuItemOptions) {
    const { submenu } = options
    this.id = options.id
    this.submenu = !submenu || submenu instanceof Menu ? submenu : Menu.buildFromTemplate(submenu)
    this.type = options.type ?? (submenu ? 'submenu' : 'normal')
    this.role = options.role?.toLowerCase()
    this.accelerator = options.accelerator
    this.label = options.label ?? labels[this.role ?? ''] ?? options.role ?? ''
    this.sublabel = options.sublabel ?? ''
    this.toolTip = options.toolTip ?? ''
    this.enabled = options.enabled ?? true
    this.visible = options.visible ?? true
    this.checked = options.checked ?? false
    this.#click = options.click
  }

  /** What choosing the item does; the framework's own signature names the event first. */
  click(event: object = {}, window: BrowserWindow | null = BrowserWindow.getFocusedWindow()): void {
    if (!this.enabled) return
    if (this.type === 'checkbox' || this.type === 'radio')
      this.checked = this.type === 'radio' || !this.checked
    const act = this.#click as
      | ((item: MenuItem, window: BrowserWindow | null, event: object) => void)
      | undefined
    if (act) act(this, window, event)
    else roles[this.role ?? '']?.(window)
  }
}

export class Menu extends EventEmitter {
  static #application: Menu | null = null
  readonly items: MenuItem[] = []
  #shown: ShownMenu | undefined

  static buildFromTemplate(template: readonly (MenuItemOptions | MenuItem)[]): Menu {
    const menu = new Menu()
    for (const item of template) menu.append(item instanceof MenuItem ? item : new MenuItem(item))
    return menu
  }

  /** Windows here show no menu bar, as the application's have none on Windows. */
  static setApplicationMenu(menu: Menu | null): void {
    Menu.#application = menu
  }

  static getApplicationMenu(): Menu | null {
    return Menu.#application
  }

  /** Opens at the pointer, or at a place in the window. */
  popup({ window, x, y, callback }: PopupOptions = {}): void {
    this.closePopup()
    const owner = window ?? BrowserWindow.getFocusedWindow()
    const bounds = owner?.getBounds() ?? { x: 0, y: 0 }
    const place = x === undefined || y === undefined ? undefined : { x: bounds.x + x, y: bounds.y + y }
    const shown = new ShownMenu(this, place)
    this.#shown = shown
    this.emit('menu-will-show', eventWith({}))
    void shown.chosen.then((item) => {
      if (this.#shown === shown) this.#shown = undefined
      this.emit('menu-will-close', eventWith({}))
      item?.click({}, owner)
      callback?.()
    })
  }

  closePopup(): void {
    this.#shown?.close()
  }

  append(item: MenuItem): void {
    this.items.push(item)
  }

  insert(at: number, item: MenuItem): void {
    this.items.splice(at, 0, item)
  }

  getMenuItemById(id: string): MenuItem | null {
    for (const item of this.items) {
      const found = item.id === id ? item : item.submenu?.getMenuItemById(id)
      if (found) return found
    }
    return null
  }
}
