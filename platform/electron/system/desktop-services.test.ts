import { execFileSync, spawn } from 'node:child_process'
import { text } from 'node:stream/consumers'
import { beforeAll, expect, test } from 'vitest'
import { NotificationBoard } from '../fixture/notification-board.ts'
import { startTestApp } from '../fixture/test-app.ts'
import { screenOf } from '../fixture/test-screen.ts'

const fixture = startTestApp()
let env: NodeJS.ProcessEnv
beforeAll(async () => {
  env = await screenOf(fixture.app)
})

const focusWindow = (title: string) =>
  execFileSync('xdotool', ['search', '--onlyvisible', '--name', `^${title}$`, 'windowfocus', '--sync'], {
    env,
  })
/** The search fails until the dialog is there, and also when any other window goes away meanwhile. */
const focusDialog = (title: string) => expect.poll(() => focusWindow(title)).toBeDefined()

test('the clipboard is shared with other programs, whoever wrote it', async () => {
  const seen = await fixture.app.run(async ({ BrowserWindow, clipboard, ClipboardItem }) => {
    const seen: unknown[] = [await clipboard.readText(), (await clipboard.read()).length]
    const window = new BrowserWindow({ show: true })
    // The page's clipboard belongs to the browser, which is another program.
    await window.loadURL('fixture://main/?html=<textarea></textarea>')
    // It is only for the page in front.
    while (!(await window.webContents.executeJavaScript('document.hasFocus()')))
      await new Promise((resolve) => setTimeout(resolve, 10))
    const area = "document.querySelector('textarea')"
    await clipboard.writeText('wörld 😀')
    await window.webContents.executeJavaScript(`${area}.focus(); void document.execCommand('paste')`)
    seen.push(await window.webContents.executeJavaScript('navigator.clipboard.readText()'))
    // Only what people do may copy something.
    await window.webContents.executeJavaScript(
      `${area}.value = 'x'.repeat(1_000_000) + 'end'; ${area}.select(); void document.execCommand('copy')`,
      true,
    )
    // The browser tells its page that it has copied before it has.
    while ((await clipboard.readText()).length < 100) await new Promise((resolve) => setTimeout(resolve, 10))
    seen.push((await clipboard.readText()).length)
    const html = '<b>bold</b>'
    await clipboard.write([new ClipboardItem({ 'text/html': html, 'text/plain': 'y'.repeat(500_000) })])
    const [item] = await clipboard.read()
    seen.push(item?.types, await (await item?.getType('text/html'))?.text())
    seen.push((await window.webContents.executeJavaScript('navigator.clipboard.readText()')).length)
    window.destroy()
    clipboard.clear()
    seen.push(await clipboard.has('text/html'))
    return seen
  })
  expect(seen).toEqual([
    '',
    0,
    'wörld 😀',
    1_000_003,
    ['text/html', 'text/plain'],
    '<b>bold</b>',
    500_000,
    false,
  ])
})

test('a global shortcut works in any program until it is given back', async () => {
  const registered = await fixture.app.run(({ globalShortcut }, _arg, kept: { presses: number }) => {
    kept.presses = 0
    const press = () => {
      kept.presses++
    }
    return [
      globalShortcut.register('CommandOrControl+Shift+K', press),
      globalShortcut.register('ctrl+shift+k', press),
      globalShortcut.register('F9', press),
      globalShortcut.register('Hyper+Nothing', press),
      globalShortcut.isRegistered('Control+Shift+K'),
    ]
  })
  expect(registered).toEqual([true, false, true, false, true])
  const presses = () => fixture.app.run((_electron, _arg, kept: { presses: number }) => kept.presses)
  const press = (...keys: string[]) => execFileSync('xdotool', ['key', ...keys], { env })
  press('ctrl+shift+k', 'F9')
  await expect.poll(presses).toBe(2)
  await fixture.app.run(({ globalShortcut }) => {
    globalShortcut.unregister('F9')
    globalShortcut.setSuspended(true)
  })
  press('ctrl+shift+k', 'F9')
  await fixture.app.run(({ globalShortcut }) => globalShortcut.setSuspended(false))
  press('ctrl+shift+k')
  await expect.poll(presses).toBe(3)

  // Whoever still holds its keys down can write already.
  const entry = spawn('zenity', ['--entry', '--title=Letter'], { env })
  const written = text(entry.stdout)
  await focusDialog('Letter')
  execFileSync('xdotool', ['keydown', 'ctrl', 'keydown', 'shift', 'keydown', 'k'], { env })
  await expect.poll(presses).toBe(4)
  execFileSync('xdotool', ['keyup', 'ctrl', 'keyup', 'shift', 'type', 'abc'], { env })
  execFileSync('xdotool', ['keyup', 'k', 'key', 'Return'], { env })
  expect(await written).toBe('abc\n')
  expect(await fixture.app.run(({ globalShortcut }) => globalShortcut.unregisterAll())).toBeUndefined()
})

test('a shortcut finds the window active that was so when it was pressed, also when both are heard of late', async () => {
  type Kept = { window: Electron.BrowserWindow; seen?: boolean }
  const isFocused = () => fixture.app.run((_electron, _arg, kept: Kept) => kept.window.isFocused())
  const id = await fixture.app.run(({ BrowserWindow, globalShortcut }, _arg, kept: Kept) => {
    kept.window = new BrowserWindow({ show: true })
    globalShortcut.register('F9', () => {
      kept.seen = kept.window.isFocused()
    })
    return kept.window.getNativeWindowHandle().readUInt32LE()
  })
  await expect.poll(isFocused).toBe(true)
  const other = spawn('zenity', ['--entry', '--title=Letter'], { env })
  // The window manager may not know it yet, and would give the keyboard back.
  await expect.poll(() => focusWindow('Letter') && isFocused()).toBe(false)
  fixture.app.process.kill('SIGSTOP')
  try {
    execFileSync('xdotool', ['windowactivate', '--sync', String(id), 'key', 'F9'], { env })
  } finally {
    fixture.app.process.kill('SIGCONT')
  }
  const seen = () => fixture.app.run((_electron, _arg, kept: Kept) => kept.seen)
  await expect.poll(seen).toBeDefined()
  expect(await seen()).toBe(true)
  other.kill()
  await fixture.app.run(({ globalShortcut }, _arg, kept: Kept) => {
    globalShortcut.unregisterAll()
    kept.window.destroy()
  })
})

test('dialogs of the desktop tell which button was pressed', async () => {
  const answers = async (buttons: string[], keys: string[]) => {
    const answer = fixture.app.run(
      ({ dialog }, buttons) =>
        dialog.showMessageBox({ message: 'Really?', title: 'Question', buttons, defaultId: 1, cancelId: 1 }),
      buttons,
    )
    await focusDialog('Question')
    execFileSync('xdotool', ['key', ...keys], { env })
    return answer
  }
  expect(await answers(['Restart', 'Later'], ['Return'])).toMatchObject({ response: 1 })
  expect(await answers(['Restart', 'Later'], ['Escape'])).toMatchObject({ response: 1 })
  expect(await answers(['Restart', 'Later'], ['Tab', 'Return'])).toMatchObject({ response: 0 })
})

test('notifications are shown, pressed and taken away, and fail where nobody shows them', async () => {
  type Kept = { events: string[]; all: Electron.Notification[] }
  const show = (title: string) =>
    fixture.app.run(({ Notification }, title, kept: Kept) => {
      kept.events ??= []
      kept.all ??= []
      const notification = new Notification({ title, body: 'Tom & <Jerry>' })
      for (const name of ['show', 'click', 'close', 'failed'] as const)
        notification.on(name as 'show', () => kept.events.push(`${title}: ${name}`))
      notification.show()
      kept.all.push(notification)
    }, title)
  const events = () => fixture.app.run((_electron, _arg, kept: Kept) => kept.events)
  await show('Nobody')
  await expect.poll(events).toEqual(['Nobody: failed'])

  const board = await NotificationBoard.hang(env.DBUS_SESSION_BUS_ADDRESS ?? '')
  try {
    await show('Friends')
    await expect.poll(() => [...board.shown.values()]).toEqual([['Friends', 'Tom &amp; &lt;Jerry&gt;']])
    board.press('Friends')
    await expect.poll(events).toContain('Friends: click')
    await fixture.app.run((_electron, _arg, kept: Kept) => kept.all.at(-1)?.close())
    await expect.poll(events).toContain('Friends: close')
    expect(board.shown.size).toBe(0)
  } finally {
    board.end()
  }
})

test('the application learns that somebody has the screen read to them', async () => {
  const isOn = () => fixture.app.run(({ app }) => app.accessibilitySupportEnabled)
  expect(await isOn()).toBe(false)
  const set = 'org.freedesktop.DBus.Properties.Set'
  const reader = ['string:org.a11y.Status', 'string:ScreenReaderEnabled', 'variant:boolean:true']
  execFileSync(
    'dbus-send',
    ['--session', '--print-reply', '--dest=org.a11y.Bus', '/org/a11y/bus', set, ...reader],
    { env },
  )
  await expect.poll(isOn).toBe(true)
})
