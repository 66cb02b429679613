import { expect, test } from 'vitest'
import { startTestApp } from '../fixture/test-app.ts'

const fixture = startTestApp()

/** Opens a page with the fixture's preload script and leaves it in `kept.window`. */
const openPage = (url: string) =>
  fixture.app.run(async ({ BrowserWindow }, url, kept: Record<string, unknown>) => {
    ;(kept.window as Electron.BrowserWindow | undefined)?.destroy()
    const window = new BrowserWindow({
      webPreferences: {
        preload: `${process.argv[1]}/preload.cjs`,
        additionalArguments: ['--page=fixture://main/'],
        nodeIntegrationInSubFrames: true,
      },
    })
    kept.window = window
    await window.loadURL(url)
  }, url)

const inPage = (code: string) =>
  fixture.app.run(
    (_electron, code, kept: Record<string, unknown>) =>
      (kept.window as Electron.BrowserWindow).webContents.executeJavaScript(code),
    code,
  )

test('what a structured clone keeps travels to the main process and back', async () => {
  await openPage('fixture://main/')
  await fixture.app.run(({ ipcMain }, _arg, kept: Record<string, unknown>) => {
    ipcMain.handle('echo', (_event, ...args) => {
      kept.seen = args
      return args
    })
  })
  const checks = await inPage(`(async () => {
    const shared = { deep: [1, , 3] }
    const cycle = { shared, again: shared }
    cycle.self = cycle
    const sent = [undefined, NaN, -0, 2n ** 70n, new Date(5), /a\\/b/gi, new Map([[{ k: 1 }, new Set([1])]]),
      new Float32Array([1.5, -2]), new Uint8Array([1, 2, 3]).buffer, new RangeError('far'), cycle, 'wörld 😀 \\ud800']
    const got = await bridge.invoke('echo', ...sent)
    return {
      undefined: got[0] === undefined && got.length === sent.length,
      numbers: Number.isNaN(got[1]) && Object.is(got[2], -0) && got[3] === 2n ** 70n,
      dates: got[4] instanceof Date && got[4].getTime() === 5,
      patterns: got[5].source === 'a\\\\/b' && got[5].flags === 'gi',
      maps: [...got[6]][0][0].k === 1 && [...got[6]][0][1].has(1),
      binary: got[7] instanceof Float32Array && got[7][1] === -2 && got[8] instanceof ArrayBuffer && got[8].byteLength === 3,
      errors: got[9] instanceof Error && got[9].name === 'RangeError' && got[9].message === 'far',
      cycles: got[10].self === got[10] && got[10].shared === got[10].again && !(1 in got[10].shared.deep),
      text: got[11] === sent[11],
    }
  })()`)
  expect(Object.entries(checks as object).filter(([, isRight]) => !isRight)).toEqual([])
})

test('functions and symbols are refused, and failures say what failed', async () => {
  await openPage('fixture://main/')
  await fixture.app.run(({ ipcMain }) => {
    ipcMain.handle('broken', () => {
      throw new TypeError('out of order')
    })
    ipcMain.handle('strange', () => () => 1)
  })
  const messages = await inPage(`Promise.all(
    [['echo', Symbol('x')], ['broken'], ['strange'], ['missing']].map(([channel, ...args]) =>
      (async () => bridge.invoke(channel, ...args))().then(() => 'passed', (error) => error.message)))`)
  expect(messages).toEqual([
    'An object could not be cloned.',
    "Error invoking remote method 'broken': TypeError: out of order",
    "Error invoking remote method 'strange': Error: An object could not be cloned.",
    "Error invoking remote method 'missing': Error: No handler registered for 'missing'",
  ])
  const sending = fixture.app.run((_electron, _arg, kept: Record<string, unknown>) =>
    (kept.window as Electron.BrowserWindow).webContents.send('x', () => 1),
  )
  await expect(sending).rejects.toThrow('An object could not be cloned.')
})

test('messages keep their order both ways, also those sent before there is a page', async () => {
  const order = await fixture.app.run(async ({ BrowserWindow, ipcMain }) => {
    const window = new BrowserWindow({ webPreferences: { preload: `${process.argv[1]}/preload.cjs` } })
    const back: unknown[] = []
    const all = new Promise<void>((resolve) => {
      ipcMain.on('back', (_event, value) => {
        if (back.push(value) === 200) resolve()
      })
    })
    window.loadURL('fixture://main/')
    for (let value = 0; value < 100; value++) window.webContents.send('out', value)
    await new Promise<void>((resolve) => window.webContents.once('did-finish-load', () => resolve()))
    for (let value = 100; value < 200; value++) window.webContents.send('out', value)
    await all
    window.destroy()
    return back
  })
  expect(order).toEqual(Array.from({ length: 200 }, (_, value) => value))
})

test('a page misses nothing while it opens a window', async () => {
  await openPage('fixture://main/')
  await inPage(`void bridge.on('news', (value) => bridge.send('heard', value))`)
  const { sent, heard } = await fixture.app.run(async ({ ipcMain }, _arg, kept: Record<string, unknown>) => {
    const { webContents } = kept.window as Electron.BrowserWindow
    const heard: number[] = []
    const heardLast = new Promise<void>((resolve) => {
      ipcMain.on('heard', (_event, value) => (value === 'last' ? resolve() : heard.push(value)))
    })
    let sent = 0
    const speaking = setInterval(() => webContents.send('news', sent++), 1)
    webContents.setWindowOpenHandler(() => ({ action: 'deny' }))
    await webContents.executeJavaScript(`void open('/other')`)
    clearInterval(speaking)
    webContents.send('news', 'last')
    await heardLast
    return { sent, heard }
  })
  expect(heard).toEqual(Array.from({ length: sent }, (_, value) => value))
})

test('the page gets copies and proxies, never the preload script itself', async () => {
  await openPage('fixture://main/')
  const seen = await inPage(`(async () => {
    const removed = []
    const stop = bridge.on('never', () => removed.push(1))
    stop()
    let failure
    try { bridge.fail() } catch (error) { failure = error }
    return {
      leaks: [typeof leaked, typeof require, typeof process, typeof norvantaHost, typeof norvantaDeliver, typeof norvantaHelper].join(),
      prototypes: Object.getPrototypeOf(bridge.instance) === Object.prototype && bridge.instance.reveal === undefined,
      functions: Object.getPrototypeOf(bridge.invoke) === Function.prototype && bridge.invoke.constructor('return typeof leaked')(),
      promise: bridge.later({ a: 1 }) instanceof Promise && (await bridge.later({ a: 1 })).a,
      error: failure instanceof Error && failure.message,
      frozen: Object.isFrozen(bridge) && Object.isFrozen(bridge.argv),
      place: bridge.argv.at(-1) === '--page=' + location.origin + '/',
    }
  })()`)
  expect(seen).toEqual({
    leaks: 'undefined,undefined,undefined,undefined,undefined,undefined',
    prototypes: true,
    functions: 'undefined',
    promise: 1,
    error: 'No',
    frozen: true,
    place: true,
  })
})

test('the main process knows which frame speaks, whatever the frame says', async () => {
  const frame = (host: string) => `fixture://${host}/?html=${encodeURIComponent('<p>frame</p>')}`
  const html = `<iframe src="http://main.fixture.localhost/frame"></iframe><iframe src="http://other.fixture.localhost/frame"></iframe>`
  await fixture.app.run(({ ipcMain }) => {
    ipcMain.handle('who', ({ sender, senderFrame }) => ({
      url: senderFrame?.url.replace(/\?.*/s, ''),
      origin: senderFrame?.origin,
      parent: senderFrame?.parent?.url.replace(/\?.*/s, ''),
      isTop: senderFrame === sender.mainFrame,
    }))
  })
  await openPage(`fixture://main/?html=${encodeURIComponent(html)}`)
  expect(frame('x')).toContain('fixture://x/')
  const answers = await fixture.app.run(async (_electron, _arg, kept: Record<string, unknown>) => {
    const { mainFrame } = (kept.window as Electron.BrowserWindow).webContents
    const code = `bridge.invoke('who', { url: 'fixture://main/' })`
    return Promise.all([mainFrame, ...mainFrame.frames].map((frame) => frame.executeJavaScript(code)))
  })
  expect(answers).toEqual([
    { url: 'fixture://main/', origin: 'fixture://main', parent: undefined, isTop: true },
    { url: 'fixture://main/frame', origin: 'fixture://main', parent: 'fixture://main/', isTop: false },
    { url: 'fixture://other/frame', origin: 'fixture://other', parent: 'fixture://main/', isTop: false },
  ])
})
