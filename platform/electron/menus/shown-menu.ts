import { type ChildProcess, spawn } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { app } from '../app/app.ts'
import { runtime } from '../runtime.ts'
import type { Menu, MenuItem } from './menu.ts'

export interface Place {
  readonly x: number
  readonly y: number
}

const colours = {
  light: { background: 'f9f9f9', edge: 'c8c8c8', text: '1a1a1a', pointed: 'e4e4e4', dim: '9a9a9a' },
  dark: { background: '2c2c2c', edge: '4a4a4a', text: 'f2f2f2', pointed: '454545', dim: '8a8a8a' },
} as const

/** Without a place the menu opens at the pointer. */
const lookOf = (place: Place | undefined): string => {
  const { background, edge, text, pointed, dim } = colours[runtime.theme]
  const settings = {
    ...(place
      ? { position_mode: 'fixed', menu_margin_x: place.x, menu_margin_y: place.y, menu_valign: 'top' }
      : { position_mode: 'pointer' }),
    font: 'Sans 10',
    icon_size: 0,
    menu_width: 220,
    menu_border: 1,
    menu_padding_top: 4,
    menu_padding_right: 4,
    menu_padding_bottom: 4,
    menu_padding_left: 4,
    item_margin_x: 0,
    item_margin_y: 0,
    item_height: 28,
    item_padding_x: 12,
    item_radius: 4,
    sep_height: 9,
    sep_halign: 'left',
    color_menu_bg: `#${background} 100`,
    color_menu_border: `#${edge} 100`,
    color_norm_fg: `#${text} 100`,
    color_sel_fg: `#${text} 100`,
    color_sel_bg: `#${pointed} 100`,
    color_sel_border: `#${pointed} 0`,
    color_sep_fg: `#${edge} 100`,
    color_title_fg: `#${dim} 100`,
  }
  return Object.entries(settings)
    .map(([name, value]) => `${name} = ${value}\n`)
    .join('')
}

const signs: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/** One "&" stands before the letter that chooses an item, two stand for the sign itself. */
const written = (label: string): string =>
  label
    .replaceAll(/&(&?)/g, '$1')
    .replaceAll(/\s+/g, ' ')
    .replaceAll(/[&<>"]/g, (sign) => signs[sign] ?? sign)

/** The lines of the menu and of those that open from it; an item's number is its place in the list. */
const linesOf = (menu: Menu, items: MenuItem[]): string => {
  const below: string[] = []
  const lines = menu.items
    .filter(({ visible }) => visible)
    .map((item) => {
      if (item.type === 'separator') return '^sep()'
      const label = written(`${item.checked ? '✓ ' : ''}${item.label}`)
      // What can't be chosen stands there as a heading would.
      if (!item.enabled) return `"""^sep(${label})"""`
      const number = items.push(item) - 1
      if (item.submenu) below.push(`^tag(${number})\n${linesOf(item.submenu, items)}`)
      return `"""${label}""",${item.submenu ? `^checkout(${number})` : number}`
    })
  return [...lines, '', ...below].join('\n')
}

/** A menu on the screen, with the mouse and the keyboard until something is chosen or the person turns away. */
export class ShownMenu {
  readonly #process: ChildProcess
  readonly chosen: Promise<MenuItem | undefined>

  constructor(menu: Menu, place: Place | undefined) {
    const look = join(app.getPath('userData'), 'menu.conf')
    writeFileSync(look, lookOf(place))
    const shown = spawn('jgmenu', ['--simple', '--no-spawn', `--config-file=${look}`], {
      stdio: ['pipe', 'pipe', 'ignore'],
    })
    this.#process = shown
    const end = () => this.close()
    process.once('exit', end)
    const items: MenuItem[] = []
    let answer = ''
    shown.stdout.on('data', (piece) => {
      answer += piece
    })
    this.chosen = new Promise((resolve) => {
      shown.once('error', (error) => {
        console.error('[menu] No menu can be shown here:', error.message)
        resolve(undefined)
      })
      shown.once('close', () => {
        process.off('exit', end)
        resolve(answer.trim() ? items[Number(answer)] : undefined)
      })
    })
    shown.stdin.on('error', () => undefined)
    shown.stdin.end(linesOf(menu, items))
  }

  close(): void {
    this.#process.kill()
  }
}
