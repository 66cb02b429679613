import { execFileSync } from 'node:child_process'
import { beforeAll, expect, test, vi } from 'vitest'
import { startTestApp } from '../fixture/test-app.ts'
import { screenOf } from '../fixture/test-screen.ts'

interface Kept {
  window: Electron.BrowserWindow
  log: string[]
}

const fixture = startTestApp()
let env: NodeJS.ProcessEnv
beforeAll(async () => {
  env = await screenOf(fixture.app)
  await fixture.app.run(async ({ BrowserWindow, Menu }, _arg, kept: Kept) => {
    kept.log = []
    kept.window = new BrowserWindow({ x: 100, y: 100, width: 600, height: 400, frame: false })
    await kept.window.loadURL(
      'fixture://main/?html=<body style="margin:0"><textarea style="width:600px;height:300px">text</textarea>',
    )
    const note = (label: string) => ({ label, click: () => kept.log.push(label) })
    const menu = Menu.buildFromTemplate([
      { ...note('Not now'), enabled: false },
      { ...note('Never'), visible: false },
      note('First, "one" <b>'),
      { type: 'separator' },
      { role: 'selectAll' },
      { role: 'cut' },
      { label: 'More', submenu: [note('Deep')] },
    ])
    kept.window.webContents.on('context-menu', () => {
      kept.log.push('opened')
      menu.popup({ window: kept.window, callback: () => kept.log.push('closed') })
    })
  })
})
const xdotool = (...args: (string | number)[]) =>
  execFileSync('xdotool', args.map(String), { env, encoding: 'utf8' }).trim()
const log = () => fixture.app.run((_electron, _arg, kept: Kept) => kept.log.splice(0))

/** How many menus there are to see, each opened from the one before. */
const menus = () => {
  try {
    return xdotool('search', '--onlyvisible', '--class', '^jgmenu$').split('\n').length
  } catch {
    return 0
  }
}

/** What was chosen until the menu was gone. */
const afterMenu = async (act: () => void | Promise<void>) => {
  const seen: string[] = []
  const count = (what: string) => seen.filter((one) => one === what).length
  const hasOpened = async () => {
    seen.push(...(await log()))
    return count('opened') > 0
  }
  // Every click opens a new menu in the place of the last, so there is another one only when the page lost the first.
  do xdotool('mousemove', 300, 200, 'click', 3)
  while (!(await vi.waitUntil(hasOpened, { timeout: 5000 }).catch(() => false)))
  await expect.poll(menus).toBe(1)
  await act()
  await expect.poll(menus).toBe(0)
  await expect
    .poll(async () => {
      seen.push(...(await log()))
      return count('opened') > 0 && count('opened') === count('closed')
    })
    .toBe(true)
  return seen.filter((one) => one !== 'opened' && one !== 'closed')
}

test('a menu is worked by keys and by the mouse, and nobody has to choose', async () => {
  expect(await afterMenu(() => void xdotool('key', 'Return'))).toEqual(['First, "one" <b>'])
  const chooseDeep = async () => {
    xdotool('key', 'End', 'key', 'Right')
    await expect.poll(menus).toBe(2)
    xdotool('key', 'Return')
  }
  expect(await afterMenu(chooseDeep)).toEqual(['Deep'])
  expect(await afterMenu(() => void xdotool('mousemove', 350, 245, 'click', 1))).toEqual(['First, "one" <b>'])
  expect(await afterMenu(() => void xdotool('key', 'Escape'))).toEqual([])
  expect(await afterMenu(() => void xdotool('mousemove', 1000, 900, 'click', 1))).toEqual([])
})

test('its items for editing work on the page’s text', async () => {
  const text = () =>
    fixture.app.run((_electron, _arg, { window }: Kept) =>
      window.webContents.executeJavaScript("document.querySelector('textarea').value"),
    )
  expect(await text()).toBe('text')
  await afterMenu(() => void xdotool('key', 'Down', 'key', 'Return'))
  await afterMenu(() => void xdotool('key', 'Down', 'key', 'Down', 'key', 'Return'))
  await expect.poll(text).toBe('')
})
