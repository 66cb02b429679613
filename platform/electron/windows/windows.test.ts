import { execFileSync } from 'node:child_process'
import { beforeAll, expect, test } from 'vitest'
import { startTestApp } from '../fixture/test-app.ts'
import { screenOf } from '../fixture/test-screen.ts'

type Kept = Record<string, Electron.BrowserWindow> & { events: string[] }

const fixture = startTestApp()
let env: NodeJS.ProcessEnv
beforeAll(async () => {
  env = await screenOf(fixture.app)
})

/** What a person does with the mouse and the keyboard. */
const xdotool = (...args: (string | number)[]) =>
  execFileSync('xdotool', args.map(String), { env, encoding: 'utf8' }).trim()

interface PageOptions {
  readonly name: string
  readonly options: Electron.BrowserWindowConstructorOptions
  readonly body?: string
}

/** Opens a window with a page, keeps it by its name and waits until it has painted. */
const open = ({ name, options, body = '<input autofocus>' }: PageOptions) =>
  fixture.app.run(
    async ({ BrowserWindow }, { name, options, url }, kept: Kept) => {
      kept[name]?.destroy()
      const window = new BrowserWindow({ title: name, ...options })
      kept[name] = window
      window.on('page-title-updated', (event) => event.preventDefault())
      const painted = new Promise<void>((resolve) => window.once('ready-to-show', resolve))
      await Promise.all([window.loadURL(url), painted])
    },
    { name, options, url: `fixture://main/?html=${encodeURIComponent(body)}` },
  )

/** Asks again and again, as long as the test may take. */
const until = async <Value>(read: () => Promise<Value> | Value, wanted: Value): Promise<void> => {
  const text = JSON.stringify(wanted)
  let seen: Value
  const end = Date.now() + 30_000
  do {
    seen = await read()
    if (JSON.stringify(seen) === text) return
  } while (Date.now() < end)
  expect(seen).toEqual(wanted)
}

const typedInto = (name: string) =>
  fixture.app.run(
    (_electron, name, kept: Kept) =>
      kept[name]?.webContents.executeJavaScript("document.querySelector('input').value"),
    name,
  )
const focused = () => fixture.app.run(({ BrowserWindow }) => BrowserWindow.getFocusedWindow()?.getTitle())

test('a window has the place that it was given, and says so to its page', async () => {
  await open({ name: 'place', options: { x: 100, y: 80, width: 500, height: 300, frame: false } })
  const geometry = () => {
    try {
      const found = xdotool('search', '--name', '^place$', 'getwindowgeometry', '--shell')
      return found.match(/^(X|Y|WIDTH|HEIGHT)=.*/gm)
    } catch {
      // The search fails when a window goes away meanwhile, whichever it is.
      return null
    }
  }
  await until(geometry, ['X=100', 'Y=80', 'WIDTH=500', 'HEIGHT=300'])
  const inPage = () =>
    fixture.app.run((_electron, _arg, kept: Kept) =>
      kept.place?.webContents.executeJavaScript('[screenX, screenY, innerWidth, innerHeight]'),
    )
  await until(inPage, [100, 80, 500, 300])

  const seen = await fixture.app.run(async (_electron, _arg, kept: Kept) => {
    const { place } = kept
    if (!place) return []
    const resized = new Promise<void>((resolve) => place.once('resize', resolve))
    place.setMinimumSize(400, 200)
    place.setBounds({ x: 300, y: 200, width: 10, height: 250 })
    await resized
    return [place.getBounds(), place.getSize(), place.getPosition()]
  })
  expect(seen).toEqual([{ x: 300, y: 200, width: 400, height: 250 }, [400, 250], [300, 200]])
  await until(geometry, ['X=300', 'Y=200', 'WIDTH=400', 'HEIGHT=250'])
  await until(inPage, [300, 200, 400, 250])
})

test('an application that is busy while its window opens gets the page into it all the same', async () => {
  await open({ name: 'busy', options: { width: 500, height: 300 } })
  await fixture.app.run(async ({ BrowserWindow }, _arg, kept: Kept) => {
    kept.busy?.destroy()
    const window = new BrowserWindow({ title: 'busy', width: 500, height: 300 })
    kept.busy = window
    const end = Date.now() + 1000
    setTimeout(() => {
      while (Date.now() < end);
    }, 50)
    await window.loadURL('fixture://main/?html=<input autofocus>')
  })
  await until(focused, 'busy')
  await until(async () => {
    xdotool('type', 'x')
    return /^x+$/.test(String(await typedInto('busy')))
  }, true)
  // The window manager may still have to hear that the page's own window has gone.
  await expect
    .poll(() => execFileSync('wmctrl', ['-l'], { env, encoding: 'utf8' }))
    .not.toContain('main.fixture')
})

test('keys reach the window that has the focus, and never one that takes none', async () => {
  await open({ name: 'first', options: { x: 0, y: 0, width: 300, height: 200 } })
  await open({ name: 'second', options: { x: 400, y: 0, width: 300, height: 200 } })
  await until(focused, 'second')
  await open({
    name: 'overlay',
    options: { x: 800, y: 0, width: 300, height: 200, focusable: false, frame: false },
  })
  // Until the window manager knows that it takes none, a new window may have the focus.
  await until(focused, 'second')
  xdotool('mousemove', 850, 50, 'click', 1, 'type', 'one')
  await until(() => typedInto('second'), 'one')
  expect(await typedInto('overlay')).toBe('')

  await fixture.app.run((_electron, _arg, kept: Kept) => {
    kept.events = []
    kept.first?.once('focus', () => kept.events.push('first'))
    kept.second?.once('blur', () => kept.events.push('no longer second'))
    kept.first?.focus()
  })
  await until(focused, 'first')
  expect(await fixture.app.run((_electron, _arg, kept: Kept) => kept.events)).toEqual([
    'no longer second',
    'first',
  ])
  xdotool('type', 'world')
  await until(() => typedInto('first'), 'world')
  await fixture.app.run((_electron, _arg, kept: Kept) => kept.first?.blur())
  await until(async () => (await focused()) === 'first', false)
})

test('a window that ignores the mouse lets clicks through to the one below', async () => {
  const place = { x: 200, y: 300, width: 300, height: 200, frame: false }
  const count =
    '<p>Text</p><script>window.clicks = 0; window.moves = 0; onmousedown = () => clicks++; onmousemove = () => moves++</script>'
  await open({ name: 'below', options: place, body: count })
  await open({ name: 'above', options: { ...place, alwaysOnTop: true }, body: count })
  const counts = () =>
    fixture.app.run((_electron, _arg, kept: Kept) =>
      Promise.all([kept.below, kept.above].map((window) => window?.webContents.executeJavaScript('clicks'))),
    )
  const moves = () =>
    fixture.app.run((_electron, _arg, kept: Kept) => kept.above?.webContents.executeJavaScript('moves'))
  // A window that has only just come may not hear the pointer yet.
  await until(async () => {
    xdotool('mousemove', 301, 401, 'mousemove', 300, 400)
    return Number(await moves()) > 0
  }, true)
  xdotool('click', 1)
  await until(counts, [0, 1])
  await fixture.app.run((_electron, _arg, kept: Kept) =>
    kept.above?.setIgnoreMouseEvents(true, { forward: true }),
  )
  await until(() => {
    xdotool('click', 1)
    return counts().then(([below]) => Number(below) > 0)
  }, true)
  expect((await counts())[1]).toBe(1)

  const before = Number(await moves())
  let x = 300
  await until(async () => {
    x = x === 300 ? 301 : 300
    xdotool('mousemove', x, 400)
    return Number(await moves()) > before
  }, true)
  await fixture.app.run((_electron, _arg, kept: Kept) => {
    kept.below?.destroy()
    kept.above?.destroy()
  })
})

test('a see-through window is there only where its page paints something', async () => {
  const place = { x: 200, y: 200, width: 300, height: 300, frame: false }
  await open({ name: 'below', options: place })
  const card = '<div style="position: fixed; inset: 20px 20px auto; height: 100px; background: red"></div>'
  await open({ name: 'above', options: { ...place, transparent: true, alwaysOnTop: true }, body: card })
  const under = (x: number, y: number) => {
    xdotool('mousemove', x, y)
    return xdotool('getmouselocation', '--shell').match(/WINDOW=.*/)?.[0]
  }
  const [onCard, beside] = [
    [350, 250],
    [350, 350],
  ] as const
  await until(() => under(...onCard) === under(...beside), false)
  await fixture.app.run((_electron, _arg, kept: Kept) =>
    kept.above?.webContents.executeJavaScript("document.querySelector('div').style.height = '200px'"),
  )
  await until(() => under(...onCard) === under(...beside), true)
  await fixture.app.run((_electron, _arg, kept: Kept) =>
    kept.above?.setShape([{ x: 0, y: 0, width: 300, height: 100 }]),
  )
  await until(() => under(...onCard) === under(...beside), false)
  await fixture.app.run((_electron, _arg, kept: Kept) => {
    kept.below?.destroy()
    kept.above?.destroy()
  })
})

test('windows hide, minimise and come back, and tell it', async () => {
  const log = await fixture.app.run(async ({ BrowserWindow }) => {
    const window = new BrowserWindow({ show: false, title: 'phases' })
    const log: unknown[] = []
    const next = (name: string, act: () => void) =>
      new Promise<void>((resolve) => {
        window.once(name as 'show', () => {
          log.push([name, window.isVisible(), window.isMinimized(), window.isMaximized()])
          resolve()
        })
        act()
      })
    await window.loadURL('fixture://main/')
    const shown = () => window.webContents.executeJavaScript('document.visibilityState')
    log.push(await shown())
    await next('show', () => window.show())
    await next('minimize', () => window.minimize())
    await next('restore', () => window.restore())
    await next('maximize', () => window.maximize())
    await next('unmaximize', () => window.unmaximize())
    await next('hide', () => window.hide())
    await next('show', () => window.showInactive())
    await next('closed', () => {
      window.once('close', (event) => {
        event.preventDefault()
        log.push('stays')
        setImmediate(() => window.close())
      })
      window.close()
    })
    log.push(window.isDestroyed())
    return log
  })
  expect(log).toEqual([
    'visible',
    ['show', true, false, false],
    ['minimize', true, true, false],
    ['restore', true, false, false],
    ['maximize', true, false, true],
    ['unmaximize', true, false, false],
    ['hide', false, false, false],
    ['show', true, false, false],
    'stays',
    ['closed', false, false, false],
    true,
  ])
})

test('closing from outside asks the application first', async () => {
  await open({ name: 'asked', options: {} })
  await fixture.app.run((_electron, _arg, kept: Kept) => {
    kept.events = []
    kept.asked?.on('close', (event) => {
      kept.events.push('close')
      if (kept.events.length === 1) event.preventDefault()
    })
    kept.asked?.on('closed', () => kept.events.push('closed'))
  })
  const events = () => fixture.app.run((_electron, _arg, kept: Kept) => kept.events)
  await until(focused, 'asked')
  xdotool('key', 'alt+F4')
  await until(events, ['close'])
  xdotool('key', 'alt+F4')
  await until(events, ['close', 'close', 'closed'])
})

test('the theme, the zoom and the keys of a page follow the application', async () => {
  await open({ name: 'page', options: { width: 600, height: 400, frame: false } })
  const results = await fixture.app.run(async ({ nativeTheme }, _arg, kept: Kept) => {
    const { webContents } = kept.page as Electron.BrowserWindow
    const read = (code: string) => webContents.executeJavaScript(code)
    const dark = () => read("matchMedia('(prefers-color-scheme: dark)').matches")
    const seen = [await dark()]
    nativeTheme.themeSource = 'dark'
    seen.push(await dark(), nativeTheme.shouldUseDarkColors)
    await webContents.loadURL('fixture://main/?html=<input autofocus>')
    seen.push(await dark())
    nativeTheme.themeSource = 'system'
    webContents.setZoomFactor(2)
    seen.push(await read('innerWidth'))
    webContents.setZoomLevel(0)
    webContents.on('before-input-event', (event, input) => {
      if (input.key === 'x') event.preventDefault()
    })
    return seen
  })
  expect(results).toEqual([false, true, true, true, 300])
  const width = () =>
    fixture.app.run((_electron, _arg, { page }: Kept) => page?.webContents.executeJavaScript('innerWidth'))
  // On a busy machine the window system may still be giving the window its size.
  await until(width, 600)
  await until(focused, 'page')
  // The first letters may come before the page knows that it has to ask.
  await until(async () => {
    await fixture.app.run((_electron, _arg, { page }: Kept) =>
      page?.webContents.executeJavaScript("document.querySelector('input').value = ''"),
    )
    xdotool('type', 'axb')
    return typedInto('page')
  }, 'ab')
})

test('pages of a site are zoomed together, unless one is to be by itself', async () => {
  const options = { width: 600, height: 400, frame: false }
  await open({ name: 'one', options })
  await open({ name: 'two', options })
  await open({ name: 'alone', options: { ...options, webPreferences: { zoomMode: 'isolated' } } })
  const widths = await fixture.app.run(async (_electron, _arg, kept: Kept) => {
    const pages = [kept.one, kept.two, kept.alone].map(
      (window) => (window as Electron.BrowserWindow).webContents,
    )
    const read = () => Promise.all(pages.map((page) => page.executeJavaScript('innerWidth')))
    pages[0]?.setZoomFactor(2)
    const seen = [await read()]
    pages[2]?.setZoomFactor(3)
    seen.push(await read())
    pages[1]?.setZoomLevel(0)
    return [...seen, await read()]
  })
  expect(widths).toEqual([
    [300, 300, 600],
    [300, 300, 200],
    [600, 600, 200],
  ])
})

test('a page without a title bar moves its window and has the buttons of one', async () => {
  const bar =
    '<div style="position:fixed;inset:0 0 auto;height:32px;app-region:drag">Bar</div><input autofocus style="margin-top:60px">'
  const titleBar = { titleBarStyle: 'hidden', titleBarOverlay: { color: '#102030', height: 32 } } as const
  const openBare = async () => {
    await open({ name: 'bare', options: { x: 300, y: 100, width: 600, height: 300, ...titleBar }, body: bar })
    // The browser drops what a person does before the first picture is there.
    await until(async () => {
      xdotool('mousemove', 360, 170, 'click', 1, 'type', 'x')
      return Boolean(await typedInto('bare'))
    }, true)
  }
  const place = () =>
    fixture.app.run((_electron, _arg, { bare }: Kept) => [
      bare?.isMaximized(),
      ...(bare?.getPosition() ?? []),
    ])
  await openBare()
  const maximizeButton = [300 + 600 - 70, 100 + 15]
  xdotool('mousemove', ...maximizeButton, 'click', 1)
  await until(async () => (await place())[0], true)
  await fixture.app.run((_electron, _arg, { bare }: Kept) => bare?.unmaximize())
  await until(place, [false, 300, 100])
  xdotool('mousemove', 350, 110, 'mousedown', 1)
  await until(async () => {
    xdotool('mousemove', 450, 260, 'mousemove', 451, 260)
    return place()
  }, [false, 401, 250])
  xdotool('mouseup', 1)
  // Nobody tells when the window manager lets go of the pointer; until then it would take the click.
  await openBare()
  const closeButton = [300 + 600 - 20, 100 + 15]
  xdotool('mousemove', ...closeButton, 'click', 1)
  await until(() => fixture.app.run((_electron, _arg, { bare }: Kept) => bare?.isDestroyed()), true)
})
