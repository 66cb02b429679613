import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestApp } from '../fixture/test-app.ts'
import { screenOf } from '../fixture/test-screen.ts'

interface Kept {
  view: Electron.WebContentsView
  log: string[]
}

const fixture = startTestApp()
let server: Server
let web = ''
let env: NodeJS.ProcessEnv

beforeAll(async () => {
  const pages: Readonly<Record<string, string>> = {
    '/plain': '<title>Plain</title>',
    '/icon': '<title>Icon</title><link rel="icon" href="/own.png">',
    '/untitled': '<a href="/link" style="position:fixed;inset:0">link</a>',
    '/strict': '<title>Strict</title><input autofocus value="text">',
  }
  let answerLate = () => {}
  server = createServer(({ url = '' }, response) => {
    if (url === '/late') {
      answerLate = () => void response.end()
      return
    }
    if (url === '/now') answerLate()
    const policy = url === '/strict' ? { 'content-security-policy': "default-src 'none'" } : {}
    response.writeHead(200, { 'content-type': 'text/html', ...policy }).end(pages[url])
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  web = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  env = await screenOf(fixture.app)
  await fixture.app.run(async ({ BrowserWindow, WebContentsView }, _arg, kept: Kept) => {
    const window = new BrowserWindow({ x: 0, y: 0, width: 600, height: 400, frame: false })
    kept.view = new WebContentsView()
    kept.view.setBounds({ x: 0, y: 100, width: 600, height: 300 })
    window.contentView.addChildView(kept.view)
    await window.loadURL('fixture://main/')
    kept.view.webContents.focus()
  })
})
afterAll(() => server.close())
const xdotool = (...args: (string | number)[]) => execFileSync('xdotool', args.map(String), { env })
const load = (path: string) =>
  fixture.app.run((_electron, url, { view }: Kept) => view.webContents.loadURL(url), `${web}${path}`)

test('who hears of a page knows its title, its icon and the way back', async () => {
  const log = await fixture.app.run(async (_electron, web, { view }: Kept) => {
    const { webContents } = view
    const { navigationHistory: history } = webContents
    const log: unknown[] = []
    const where = () => [
      webContents.getURL().replace(web, ''),
      webContents.getTitle().replace(/^127.*\//, ''),
      `${history.canGoBack() ? '<' : ''}${history.canGoForward() ? '>' : ''}`,
    ]
    webContents.on('did-navigate', () => log.push(where()))
    webContents.on('did-navigate-in-page', () => log.push(where()))
    const icon = (act: () => void) =>
      new Promise<void>((resolve) => {
        webContents.once('page-favicon-updated', (_event, [icon]) => {
          log.push(icon?.replace(web, ''))
          resolve()
        })
        act()
      })
    await icon(() => webContents.loadURL(`${web}/plain`))
    await icon(() => webContents.loadURL(`${web}/icon`))
    for (const code of ["replaceState(0, '', '/replaced')", "pushState(0, '', '/pushed')"]) {
      const heard = new Promise((resolve) => webContents.once('did-navigate-in-page', resolve))
      await webContents.executeJavaScript(`history.${code}`)
      await heard
    }
    await icon(() => webContents.loadURL(`${web}/untitled`))
    const arrived = () => new Promise<unknown>((resolve) => webContents.once('did-navigate', resolve))
    const back = arrived()
    history.goBack()
    await back
    const forward = arrived()
    history.goForward()
    await forward
    return log
  }, web)
  expect(log).toEqual([
    ['/plain', 'plain', ''],
    '/favicon.ico',
    ['/icon', 'icon', '<'],
    '/own.png',
    ['/replaced', 'Icon', '<'],
    ['/pushed', 'Icon', '<'],
    ['/untitled', 'untitled', '<'],
    '/favicon.ico',
    ['/pushed', 'pushed', '<>'],
    ['/untitled', 'untitled', '<'],
  ])
})

test('whoever goes back twice at once comes two pages back', async () => {
  const isLoading = () => fixture.app.run((_electron, _arg, { view }: Kept) => view.webContents.isLoading())
  await expect.poll(isLoading).toBe(false)
  for (const path of ['/plain', '/icon', '/strict']) await load(path)
  await fixture.app.run((_electron, _arg, { view }: Kept) => {
    for (let press = 0; press < 2; press++) view.webContents.navigationHistory.goBack()
  })
  const title = () => fixture.app.run((_electron, _arg, { view }: Kept) => view.webContents.getTitle())
  await expect.poll(title).toBe('Plain')
})

test('the application sees shortcuts before any page does, also one that may ask nobody', async () => {
  await load('/strict')
  await fixture.app.run((_electron, _arg, kept: Kept) => {
    kept.log = []
    kept.view.webContents.on('before-input-event', (event, { type, control, key }) => {
      if (type !== 'keyDown' || !control || key === 'Control') return
      kept.log.push(key)
      if (key === 't') event.preventDefault()
    })
  })
  const seen = () =>
    fixture.app.run(async (_electron, _arg, { view, log }: Kept) => [
      new Set(log).size,
      await view.webContents.executeJavaScript("document.querySelector('input').value"),
    ])
  const press = (key: string) => () => {
    xdotool('key', key)
    return seen()
  }
  await expect.poll(press('ctrl+t')).toEqual([1, 'text'])
  await expect.poll(press('ctrl+a')).toEqual([2, 'text'])
  await expect.poll(press('ctrl+x')).toEqual([3, ''])
})

test('a page tells when something begins to play and when it ends, wherever it is', async () => {
  await load('/plain')
  const log = await fixture.app.run(async (_electron, _arg, { view: { webContents } }: Kept) => {
    const log: string[] = []
    const paused = new Promise<void>((resolve) => {
      webContents.on('media-started-playing', () => log.push('started'))
      webContents.on('media-paused', () => {
        log.push('paused')
        resolve()
      })
    })
    await webContents.executeJavaScript(`{
      const text = (at, letters) => [...letters].forEach((letter, i) => sound.setUint8(at + i, letter.charCodeAt(0)))
      const sound = new DataView(new ArrayBuffer(44 + 16000))
      text(0, 'RIFF'); sound.setUint32(4, 36 + 16000, true); text(8, 'WAVEfmt '); sound.setUint32(16, 16, true)
      sound.setUint16(20, 1, true); sound.setUint16(22, 1, true); sound.setUint32(24, 8000, true)
      sound.setUint32(28, 16000, true); sound.setUint16(32, 2, true); sound.setUint16(34, 16, true)
      text(36, 'data'); sound.setUint32(40, 16000, true)
      new Audio(URL.createObjectURL(new Blob([sound], { type: 'audio/wav' }))).play()
    }`)
    await paused
    return log
  })
  expect(log).toEqual(['started', 'paused'])
})

test('a page can be ended from outside by the number of its process, and comes again', async () => {
  await load('/plain')
  const seen = await fixture.app.run(async (_electron, _arg, { view: { webContents } }: Kept) => {
    const gone = new Promise((resolve) => webContents.once('render-process-gone', resolve))
    const first = webContents.getOSProcessId()
    // Zero would end the tests themselves.
    process.kill(first || Number.NaN, 'SIGKILL')
    await gone
    const isCrashed = webContents.isCrashed()
    const back = new Promise<void>((resolve) => webContents.once('did-stop-loading', () => resolve()))
    webContents.reload()
    await back
    const next = webContents.getOSProcessId()
    return [isCrashed, webContents.isCrashed(), next > 0 && next !== first]
  })
  expect(seen).toEqual([true, false, true])
})

test('whoever ends a page as soon as it comes ends no window that opened meanwhile', async () => {
  const gone = await fixture.app.run(async ({ BrowserWindow, WebContentsView }, web, { view }: Kept) => {
    const [host] = BrowserWindow.getAllWindows()
    const late = new WebContentsView({ webPreferences: { partition: 'web' } })
    host?.contentView.addChildView(late)
    await late.webContents.loadURL(`${web}/plain`)
    const gone = new Promise<string>((resolve) => {
      late.webContents.once('did-navigate', () =>
        process.kill(late.webContents.getOSProcessId() || Number.NaN, 'SIGKILL'),
      )
      late.webContents.once('render-process-gone', () => resolve('page'))
      const window = new BrowserWindow({ show: false })
      window.webContents.once('render-process-gone', () => resolve('window'))
      // Another site, and so another process, which is there before that of the window.
      void late.webContents.loadURL(`${web.replace('127.0.0.1', 'localhost')}/late`)
      void window.loadURL('fixture://main/').then(() => view.webContents.loadURL(`${web}/now`))
    })
    return gone.finally(() => host?.contentView.removeChildView(late))
  }, web)
  expect(gone).toBe('page')
})

test('a page saves a file only where somebody says so, if the application lets it ask', async () => {
  await load('/untitled')
  const { userData } = fixture.app
  writeFileSync(join(userData, 'user-dirs.dirs'), `XDG_DOWNLOAD_DIR="${userData}"`)
  const save = (text: string) =>
    fixture.app.run(
      async (_electron, { text, userData }, { view: { webContents } }: Kept) => {
        process.env.XDG_CONFIG_HOME = userData
        const asked = new Promise<string>((resolve) =>
          webContents.session.once('will-download', (event, item, contents) => {
            if (text === 'secret') event.preventDefault()
            resolve(`${item.getFilename()} ${contents === webContents} ${item.hasUserGesture()}`)
          }),
        )
        const isPressed = text === 'saved'
        await webContents.executeJavaScript(
          `{
        const link = document.createElement('a')
        link.download = '${text}.txt'
        link.href = URL.createObjectURL(new Blob(['${text}']))
        link.click()
      }`,
          isPressed,
        )
        return asked
      },
      { text, userData },
    )
  const windows = () => execFileSync('wmctrl', ['-l'], { env, encoding: 'utf8' })
  expect(await save('secret')).toBe('secret.txt true false')
  expect(await save('saved')).toBe('saved.txt true true')
  await expect.poll(windows).toContain('Save File')
  expect(windows().match(/Save File/g)).toHaveLength(1)

  const file = join(userData, 'saved.txt')
  await expect
    .poll(() => {
      if (windows().includes('Save File')) xdotool('key', 'Return')
      return existsSync(file) && readFileSync(file, 'utf8')
    })
    .toBe('saved')
})

test('a right click tells what is there', async () => {
  await load('/untitled')
  await fixture.app.run((_electron, _arg, kept: Kept) => {
    kept.log = []
    kept.view.webContents.on('context-menu', (_event, { linkURL, editFlags }) =>
      kept.log.push(`${new URL(linkURL).pathname} ${editFlags.canPaste}`),
    )
  })
  await expect
    .poll(() => {
      xdotool('mousemove', 300, 250, 'click', 3)
      return fixture.app.run((_electron, _arg, { log }: Kept) => log[0])
    })
    .toBe('/link false')
})
