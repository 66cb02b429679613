import { execFileSync } from 'node:child_process'
import { beforeAll, expect, test } from 'vitest'
import { startTestApp } from '../fixture/test-app.ts'
import { screenOf } from '../fixture/test-screen.ts'

interface Kept {
  window: Electron.BrowserWindow
  view: Electron.WebContentsView
  events: string[]
}

const fixture = startTestApp()
let env: NodeJS.ProcessEnv
beforeAll(async () => {
  env = await screenOf(fixture.app)
})
const xdotool = (...args: (string | number)[]) => execFileSync('xdotool', args.map(String), { env })

test('a page in a part of a window can have the whole screen, which ends with it', async () => {
  const events = () => fixture.app.run((_electron, _arg, { events }: Kept) => events)
  await fixture.app.run(async ({ BrowserWindow, WebContentsView }, _arg, kept: Kept) => {
    const window = new BrowserWindow({ x: 100, y: 100, width: 600, height: 400, frame: false })
    const view = new WebContentsView()
    const events: string[] = []
    Object.assign(kept, { window, view, events })
    view.setBounds({ x: 0, y: 100, width: 600, height: 300 })
    window.contentView.addChildView(view)
    window.on('enter-full-screen', () => events.push('window'))
    window.on('leave-full-screen', () => events.push('window again'))
    view.webContents.on('enter-html-full-screen', () => events.push('page'))
    view.webContents.on('leave-html-full-screen', () => events.push('page again'))
    await view.webContents.loadURL('fixture://main/')
    await view.webContents.executeJavaScript('document.body.requestFullscreen()', true)
  })
  await expect.poll(events).toEqual(['page', 'window'])
  await fixture.app.run((_electron, _arg, { view }: Kept) =>
    view.webContents.executeJavaScript('document.exitFullscreen()'),
  )
  await expect.poll(events).toEqual(['page', 'window', 'page again', 'window again'])
  await fixture.app.run((_electron, _arg, { view }: Kept) =>
    view.webContents.executeJavaScript('document.body.requestFullscreen()', true),
  )
  await expect.poll(events).toHaveLength(6)
  await fixture.app.run((_electron, _arg, { view }: Kept) => view.webContents.close())
  await expect.poll(async () => (await events()).at(-1)).toBe('window again')
  await fixture.app.run((_electron, _arg, { window }: Kept) => window.destroy())
})

test('a page under another one takes clicks and keys, and gives them back', async () => {
  await fixture.app.run(async ({ BrowserWindow, WebContentsView }, _arg, kept: Kept) => {
    const window = new BrowserWindow({ x: 100, y: 100, width: 600, height: 400, frame: false })
    const view = new WebContentsView()
    Object.assign(kept, { window, view })
    view.setBounds({ x: 0, y: 84, width: 600, height: 316 })
    window.contentView.addChildView(view)
    const field = 'fixture://main/?html=<body style="margin:0"><input style="width:300px;height:60px">'
    await Promise.all([window.loadURL(field), view.webContents.loadURL(field)])
  })
  const texts = () =>
    fixture.app.run((_electron, _arg, { window, view }: Kept) =>
      Promise.all(
        [window, view].map(({ webContents }) =>
          webContents.executeJavaScript("document.querySelector('input').value"),
        ),
      ),
    )
  const typeAt = (y: number, letter: string) => xdotool('mousemove', 200, y, 'click', 1, 'type', letter)
  const after = (act: () => void) => () => {
    act()
    return texts()
  }
  // The browser drops what a person does before the first picture is there.
  await expect.poll(after(() => typeAt(130, 'a'))).toEqual([expect.stringMatching(/^a+$/), ''])
  await expect
    .poll(after(() => typeAt(210, 'b')))
    .toEqual([expect.stringMatching(/^a+$/), expect.stringMatching(/^b+$/)])
  for (const _turn of [1, 2, 3]) {
    typeAt(130, 'c')
    typeAt(210, 'd')
  }
  await expect.poll(texts).toEqual([expect.stringMatching(/^a+ccc$/), expect.stringMatching(/^b+ddd$/)])

  await fixture.app.run((_electron, _arg, { window }: Kept) => window.webContents.focus())
  await expect
    .poll(after(() => xdotool('type', 'e')))
    .toEqual([expect.stringMatching(/e$/), expect.any(String)])
  await fixture.app.run((_electron, _arg, { view }: Kept) => view.webContents.focus())
  await expect
    .poll(after(() => xdotool('type', 'f')))
    .toEqual([expect.any(String), expect.stringMatching(/f$/)])

  // Until a page has its first picture, a window larger than any screen covers it, and each focus fetches the
  // keyboard anew.
  const isCovered = () => {
    try {
      return /WIDTH=\d{5}/.test(`${xdotool('search', '--name', '', 'getwindowgeometry', '--shell', '%@')}`)
    } catch {
      // The search fails when a window goes away meanwhile.
      return true
    }
  }
  await expect.poll(isCovered).toBe(false)
  const inView = (script: string) =>
    fixture.app.run((_electron, code, { view }: Kept) => view.webContents.executeJavaScript(code), script)
  await inView('losses = 0; onblur = () => void losses++')
  await fixture.app.run((_electron, _arg, { view }: Kept) => view.webContents.focus())
  await expect
    .poll(after(() => xdotool('type', 'g')))
    .toEqual([expect.any(String), expect.stringMatching(/g$/)])
  expect(await inView('losses'), 'Who has the keyboard keeps it without a gap').toBe(0)
})
