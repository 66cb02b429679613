import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestApp } from '../../fixture/test-app.ts'

type Kept = { window: Electron.BrowserWindow; events: unknown[][] }

const fixture = startTestApp()
let server: Server
let outside = ''

beforeAll(async () => {
  server = createServer((request, response) => {
    const [path, query] = (request.url ?? '').split('?')
    if (path === '/to') response.writeHead(302, { location: decodeURIComponent(query ?? '') }).end()
    else if (path === '/nothing') response.writeHead(204).end()
    else if (path === '/headers') response.end(JSON.stringify(request.headers))
    else response.writeHead(200, { 'content-type': 'text/html' }).end(`<title>${path}</title>`)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  outside = `http://localhost:${(server.address() as AddressInfo).port}`
  await fixture.app.run(({ BrowserWindow }, _arg, kept: Kept) => {
    kept.window = new BrowserWindow({ show: false })
    kept.events = []
    const { webContents } = kept.window
    const follow = (name: string, pick: (...args: never[]) => unknown[]) =>
      webContents.on(name as 'did-finish-load', (...args: unknown[]) =>
        kept.events.push([name, ...pick(...(args as never[]))]),
      )
    follow('did-start-navigation', (event: { url: string; isSameDocument: boolean }) => [
      event.url,
      event.isSameDocument,
    ])
    follow('will-navigate', (event: { url: string }) => [event.url])
    follow('did-redirect-navigation', (event: { url: string }) => [event.url])
    follow('did-navigate', (_event, url, status) => [url, status])
    follow('did-navigate-in-page', (_event, url) => [url])
    follow('did-fail-load', (_event, code, name, url) => [code, name, url])
    follow('did-finish-load', () => [])
    follow('did-stop-loading', () => [])
  })
})
afterAll(() => server.close())

/** Loads or runs something, waits for the end of loading, and tells what happened. */
const eventsOf = (what: { load?: string; script?: string }) =>
  fixture.app.run(async (_electron, { load, script }, kept: Kept) => {
    kept.events.length = 0
    const { webContents } = kept.window
    const stopped = new Promise<void>((resolve) => webContents.once('did-stop-loading', () => resolve()))
    if (load)
      await webContents
        .loadURL(load)
        .catch((error) => kept.events.push(['failed', error.message, error.errno]))
    else await webContents.executeJavaScript(script ?? '')
    if (load || !script?.includes('#')) await stopped
    return kept.events
  }, what)

test('a load tells its steps in order and is settled by its end', async () => {
  const url = `${outside}/end`
  expect(await eventsOf({ load: `${outside}/to?${encodeURIComponent('/end')}` })).toEqual([
    ['did-start-navigation', `${outside}/to?%2Fend`, false],
    ['did-redirect-navigation', url],
    ['did-navigate', url, 200],
    ['did-finish-load'],
    ['did-stop-loading'],
  ])
  expect(await eventsOf({ script: "void (location.href = '/next')" })).toEqual(
    [
      ['will-navigate', `${outside}/next`],
      ['did-start-navigation', `${outside}/next`, false],
      ['did-navigate', `${outside}/next`, 200],
      ['did-finish-load'],
      ['did-stop-loading'],
    ].sort((a, b) => Number(b[0] === 'did-start-navigation') - Number(a[0] === 'did-start-navigation')),
  )
  expect(await eventsOf({ script: "void (location.hash = '#part')" })).toEqual([
    ['did-navigate-in-page', `${outside}/next#part`],
  ])
})

test('failures carry the numbers of network errors', async () => {
  const gone = 'http://missing.invalid/'
  const events = await eventsOf({ load: gone })
  expect(events.filter(([name]) => name !== 'failed')).toEqual([
    ['did-start-navigation', gone, false],
    ['did-fail-load', -105, 'ERR_NAME_NOT_RESOLVED', gone],
    ['did-stop-loading'],
  ])
  const failureOf = (events: readonly unknown[][]) => events.find(([name]) => name === 'failed')?.slice(1)
  expect(failureOf(events)).toEqual([`ERR_NAME_NOT_RESOLVED (-105) loading '${gone}'`, -105])
  expect(failureOf(await eventsOf({ load: 'fixture://main/fail' }))).toEqual([
    "ERR_HTTP_RESPONSE_CODE_FAILURE (-379) loading 'fixture://main/fail'",
    -379,
  ])
  const aborted = await eventsOf({ load: `${outside}/nothing` })
  expect(failureOf(aborted)).toEqual([`ERR_ABORTED (-3) loading '${outside}/nothing'`, -3])
  expect(aborted.map(([name]) => name)).not.toContain('did-fail-load')
})

test('a window’s history begins with its first page', async () => {
  const lengths = await fixture.app.run(async ({ BrowserWindow }) => {
    const window = new BrowserWindow({ show: false })
    const { webContents } = window
    await window.loadURL('fixture://main/first')
    const seen = [await webContents.executeJavaScript('history.length')]
    const arrived = new Promise<void>((resolve) => webContents.once('did-finish-load', () => resolve()))
    await webContents.executeJavaScript("history.back(); void (location.href = '/second')")
    await arrived
    seen.push(await webContents.executeJavaScript('history.length'), webContents.getURL())
    window.destroy()
    return seen
  })
  expect(lengths).toEqual([1, 2, 'fixture://main/second'])
})

test('a newer load ends the one before', async () => {
  const outcomes = await fixture.app.run(async (_electron, outside, kept: Kept) => {
    const loads = [`${outside}/one`, `${outside}/two`].map((url) => kept.window.loadURL(url))
    const settled = await Promise.allSettled(loads)
    return [...settled.map(({ status }) => status), kept.window.webContents.getURL()]
  }, outside)
  expect(outcomes).toEqual(['rejected', 'fulfilled', `${outside}/two`])
})

test('the application can refuse where a page wants to go', async () => {
  const url = await fixture.app.run(async (_electron, outside, kept: Kept) => {
    const { webContents } = kept.window
    await webContents.loadURL(`${outside}/stay`)
    const refused = new Promise((resolve) =>
      webContents.once('will-navigate', (event) => {
        event.preventDefault()
        resolve(event.url)
      }),
    )
    const stopped = new Promise<void>((resolve) => webContents.once('did-stop-loading', () => resolve()))
    await webContents.executeJavaScript("void (location.href = '/elsewhere')")
    const [asked] = await Promise.all([refused, stopped])
    return [asked, webContents.getURL()]
  }, outside)
  expect(url).toEqual([`${outside}/elsewhere`, `${outside}/stay`])
})

test.each([
  [
    'a link',
    (link: string) =>
      `document.body.innerHTML = '<a href="${link}">x</a>'; void document.querySelector('a').click()`,
  ],
  ['a script', (link: string) => `void (location.href = '${link}')`],
  ['a redirect', (link: string) => `void (location.href = '/to?${encodeURIComponent(link)}')`],
])('%s of an outside page to a scheme of the application comes as a second start', async (_name, script) => {
  const link = `fixture-link://done?code=${Math.random()}`
  await fixture.app.run(({ app }, outside, kept: Kept) => {
    app.setAsDefaultProtocolClient('fixture-link')
    return kept.window.loadURL(`${outside}/sign-in`)
  }, outside)
  await fixture.app.run(
    (_electron, script, kept: Kept) => kept.window.webContents.executeJavaScript(script),
    script(link),
  )
  expect(await fixture.app.told('started')).toEqual([link])
  const url = await fixture.app.run((_electron, _arg, kept: Kept) => kept.window.webContents.getURL())
  expect(url).toBe(`${outside}/sign-in`)
})

test('windows that a page asks for are the application’s to give', async () => {
  const result = await fixture.app.run(async ({ BrowserWindow, app }, outside, kept: Kept) => {
    const { webContents } = kept.window
    await webContents.loadURL(`${outside}/opener`)
    const asked: unknown[] = []
    const created = new Promise<Electron.BrowserWindow>((resolve) =>
      app.once('browser-window-created', (_event, window) => resolve(window)),
    )
    webContents.setWindowOpenHandler(({ url, disposition, frameName }) => {
      asked.push([url, disposition, frameName])
      return url.endsWith('/yes')
        ? { action: 'allow', overrideBrowserWindowOptions: { width: 321, show: false } }
        : { action: 'deny' }
    })
    await webContents.executeJavaScript(
      `void window.open('/no', 'named', 'width=300'); document.body.innerHTML = '<a href="/yes" target="_blank">x</a>'; void document.querySelector('a').click()`,
    )
    const window = await created
    const { width } = window.getBounds()
    const count = BrowserWindow.getAllWindows().length
    window.destroy()
    return { asked, width, count }
  }, outside)
  expect(result).toEqual({
    asked: [
      [`${outside}/no`, 'new-window', 'named'],
      [`${outside}/yes`, 'foreground-tab', ''],
    ],
    width: 321,
    count: 2,
  })
})

test('headers can be changed before a request is sent', async () => {
  const referer = await fixture.app.run(async ({ session }, outside, kept: Kept) => {
    const { webRequest } = session.defaultSession
    webRequest.onBeforeSendHeaders({ urls: ['*://localhost/*'] }, ({ requestHeaders }, answer) =>
      answer({ requestHeaders: { ...requestHeaders, Referer: 'https://norvanta.example/' } }),
    )
    await kept.window.loadURL(`${outside}/headers`)
    webRequest.onBeforeSendHeaders(null)
    return kept.window.webContents.executeJavaScript('JSON.parse(document.body.innerText).referer')
  }, outside)
  expect(referer).toBe('https://norvanta.example/')
})

test('a script in a world of its own shares the document with the page and nothing else', async () => {
  const seen = await fixture.app.run(async (_electron, _arg, { window: { webContents } }: Kept) => {
    const run = (code: string) => webContents.executeJavaScriptInIsolatedWorld(1000, [{ code }])
    await webContents.executeJavaScript(`document.title = 'Ours'; JSON.parse = () => 'theirs'; null`)
    const first = await run(`globalThis.kept = 1; [document.title, JSON.parse('2')]`)
    return [first, await run('kept'), await webContents.executeJavaScript('typeof kept')]
  })
  expect(seen).toEqual([['Ours', 2], 1, 'undefined'])
})
