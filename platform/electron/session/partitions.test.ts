import { expect, test } from 'vitest'
import { TestStarts } from '../fixture/test-starts.ts'

const starts = new TestStarts()
const media = ['--use-fake-device-for-media-stream']

test('each session keeps its own data, and only lasting ones keep it for the next run', async () => {
  const read = async (visits: string) => {
    const app = await starts.startReady()
    const seen = await app.run(async ({ BrowserWindow, session }, visits) => {
      const partitions = [undefined, 'persist:one', 'persist:two', 'passing']
      const seen: Record<string, string> = {}
      for (const partition of partitions) {
        const webPreferences = partition ? { partition } : {}
        const { webContents } = new BrowserWindow({ show: false, webPreferences })
        await webContents.loadURL('fixture://main/')
        const visit = `localStorage.seen = (localStorage.seen ?? '') + '${visits}'`
        seen[partition ?? ''] = await webContents.executeJavaScript(visit)
      }
      // Without a window that shows one of its pages.
      await session.fromPartition('persist:three').clearStorageData()
      if (visits === 'b') await session.fromPartition('persist:two').clearStorageData()
      return seen
    }, visits)
    app.process.kill('SIGTERM')
    await app.ended
    return seen
  }
  expect(await read('a')).toEqual({ '': 'a', 'persist:one': 'a', 'persist:two': 'a', passing: 'a' })
  expect(await read('b')).toEqual({ '': 'ab', 'persist:one': 'ab', 'persist:two': 'ab', passing: 'b' })
  expect(await read('c')).toEqual({ '': 'abc', 'persist:one': 'abc', 'persist:two': 'c', passing: 'c' })
})

test('each session decides for its own pages who may use the microphone', async () => {
  const app = await starts.startReady(...media)
  const answers = await app.run(async ({ BrowserWindow, session }) => {
    session
      .fromPartition('persist:strict')
      .setPermissionRequestHandler((_contents, _permission, answer) => answer(false))
    const windows = [undefined, 'persist:strict', 'persist:free'].map(
      (partition) => new BrowserWindow({ show: false, webPreferences: partition ? { partition } : {} }),
    )
    const open =
      "navigator.mediaDevices.getUserMedia({ audio: true }).then(() => 'open', (error) => error.name)"
    const answers: unknown[] = []
    for (const url of ['fixture://main/', 'fixture://other/'])
      for (const window of windows) {
        await window.loadURL(url)
        answers.push(await window.webContents.executeJavaScript(open))
      }
    return answers
  })
  expect(answers).toEqual(['open', 'NotAllowedError', 'open', 'open', 'NotAllowedError', 'open'])
})

test('a session can be a web of its own, for large answers and uploads too', async () => {
  const app = await starts.startReady()
  const result = await app.run(async ({ BrowserWindow, session }) => {
    const own = session.fromPartition('own')
    const uploads: unknown[] = []
    own.webRequest.onBeforeRequest(({ url }, answer) =>
      answer({ cancel: !url.startsWith('https://own.invalid/') }),
    )
    own.protocol.handle('https', async (request) => {
      const { pathname, search } = new URL(request.url)
      if (pathname === '/large') return new Response(new Uint8Array(50_000_000))
      if (request.method === 'GET')
        return new Response('<title>own</title>', { headers: { 'content-type': 'text/html' } })
      const body = new Float32Array(await request.arrayBuffer())
      uploads.push([pathname, search, body.length, body.at(-1)])
      return new Response(null, { status: 204 })
    })
    const { webContents } = new BrowserWindow({ show: false, webPreferences: { partition: 'own' } })
    await webContents.loadURL('https://own.invalid/')
    const seen = await webContents.executeJavaScript(`(async () => {
      const large = await (await fetch('large')).arrayBuffer()
      const upload = await fetch('/up?a=%2F', { method: 'POST', body: new Float32Array(1048576).fill(0.5) })
      const outside = await fetch('https://example.com/').catch((error) => error.name)
      return [location.href, document.title, isSecureContext, large.byteLength, upload.status, outside]
    })()`)
    return [seen, uploads]
  })
  expect(result).toEqual([
    ['https://own.invalid/', 'own', true, 50_000_000, 204, 'TypeError'],
    [['/up', '?a=%2F', 1_048_576, 0.5]],
  ])
})
