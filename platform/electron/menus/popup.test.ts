import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeAll, expect, test } from 'vitest'
import { startTestApp } from '../fixture/test-app.ts'

interface Kept {
  window: Electron.BrowserWindow
  log: string[]
}

const fixture = startTestApp()
let env: NodeJS.ProcessEnv
beforeAll(async () => {
  const { display } = JSON.parse(readFileSync(join(fixture.app.userData, 'host.json'), 'utf8'))
  env = { ...process.env, DISPLAY: display }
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

const isOpen = () => {
  try {
    return xdotool('search', '--onlyvisible', '--class', '^jgmenu$') !== ''
  } catch {
    return false
  }
}

/** What was chosen until the menu was gone. */
const afterMenu = async (act: () => void) => {
  await expect
    .poll(() => {
      if (!isOpen()) xdotool('mousemove', 300, 200, 'click', 3)
      return isOpen()
    })
    .toBe(true)
  act()
  await expect.poll(isOpen).toBe(false)
  const seen: string[] = []
  const count = (what: string) => seen.filter((one) => one === what).length
  // A second click may have opened a second menu in the place of the first.
  await expect
    .poll(async () => {
      seen.push(...(await log()))
      return count('opened') > 0 && count('opened') === count('closed')
    })
    .toBe(true)
  return seen.filter((one) => one !== 'opened' && one !== 'closed')
}

test('a menu is worked by keys and by the mouse, and nobody has to choose', async () => {
  expect(await afterMenu(() => xdotool('key', 'Return'))).toEqual(['First, "one" <b>'])
  expect(await afterMenu(() => xdotool('key', 'End', 'key', 'Right', 'sleep', 0.3, 'key', 'Return'))).toEqual(
    ['Deep'],
  )
  expect(await afterMenu(() => xdotool('mousemove', 350, 245, 'click', 1))).toEqual(['First, "one" <b>'])
  expect(await afterMenu(() => xdotool('key', 'Escape'))).toEqual([])
  expect(await afterMenu(() => xdotool('mousemove', 1000, 900, 'click', 1))).toEqual([])
})

test('its items for editing work on the page’s text', async () => {
  const text = () =>
    fixture.app.run((_electron, _arg, { window }: Kept) =>
      window.webContents.executeJavaScript("document.querySelector('textarea').value"),
    )
  expect(await text()).toBe('text')
  await afterMenu(() => xdotool('key', 'Down', 'key', 'Return'))
  await afterMenu(() => xdotool('key', 'Down', 'key', 'Down', 'key', 'Return'))
  await expect.poll(text).toBe('')
})
