import { rmSync } from 'node:fs'
import { createServer, type Server } from 'node:net'
import { Menu, type MenuItem } from './menu.ts'
import { trays } from './tray.ts'

/** What can be done to a tray icon from outside: one request for each connection, as JSON. */
type TrayRequest =
  | { readonly do: 'read' }
  /** The application's menu, which no window here shows either. */
  | { readonly do: 'read-application-menu' }
  | { readonly do: 'click' | 'double-click' | 'right-click' }
  /** Labels from the menu down to the item. */
  | { readonly do: 'choose'; readonly item: readonly string[] }

interface ShownItem {
  readonly label: string
  readonly enabled: boolean
  readonly checked: boolean
  readonly items?: readonly ShownItem[]
}

const shown = (menu: Menu | null | undefined): ShownItem[] =>
  (menu?.items ?? [])
    .filter(({ visible, type }) => visible && type !== 'separator')
    .map(({ label, enabled, checked, submenu }) => ({
      label,
      enabled,
      checked,
      ...(submenu ? { items: shown(submenu) } : {}),
    }))

const find = (menu: Menu | null | undefined, [label, ...rest]: readonly string[]): MenuItem | undefined => {
  const item = menu?.items.find((one) => one.visible && one.label === label)
  return rest.length > 0 ? find(item?.submenu, rest) : item
}

const answer = (request: TrayRequest): unknown => {
  if (request.do === 'read-application-menu') return shown(Menu.getApplicationMenu())
  const [tray] = trays
  if (!tray) return { error: 'There is no tray icon' }
  if (request.do === 'read') return { toolTip: tray.toolTip, items: shown(tray.menu) }
  if (request.do !== 'choose') return { heard: tray.emit(request.do, {}) }
  const item = find(tray.menu, request.item)
  if (!item?.enabled) return { error: `There is nothing to choose: ${request.item.join(', ')}` }
  item.click()
  return { heard: true }
}

/** Stands in for the pointer on the tray icon, which no screen here shows: a socket takes its clicks. */
export const openTrayHand = (path: string): Server => {
  rmSync(path, { force: true })
  const server = createServer({ allowHalfOpen: true }, (client) => {
    let text = ''
    client.on('data', (piece) => {
      text += piece
    })
    client.on('error', () => client.destroy())
    client.on('end', () => {
      try {
        client.end(JSON.stringify(answer(JSON.parse(text) as TrayRequest)))
      } catch (error) {
        client.end(JSON.stringify({ error: String(error) }))
      }
    })
  })
  server.on('error', (error) => console.error('[tray] The tray icon cannot be reached:', error.message))
  server.listen(path)
  server.unref()
  return server
}
