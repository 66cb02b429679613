import { expect, test } from 'vitest'
import { startTestApp } from '../fixture/test-app.ts'

const fixture = startTestApp(['--use-fake-device-for-media-stream'])

test('pages get the devices that the application grants them, and nobody is asked', async () => {
  const results = await fixture.app.run(async ({ BrowserWindow, session }) => {
    const asked = new Set<string>()
    session.defaultSession.setPermissionRequestHandler((_contents, permission, answer, details) => {
      asked.add(`${permission} ${details.requestingUrl}`)
      answer(permission === 'media' && details.requestingUrl.startsWith('fixture://main/'))
    })
    const window = new BrowserWindow({ show: false })
    const open =
      "navigator.mediaDevices.getUserMedia({ audio: true, video: true }).then(() => 'open', (error) => error.name)"
    const results: unknown[] = []
    for (const url of ['fixture://main/', 'fixture://other/']) {
      await window.loadURL(url)
      results.push(await window.webContents.executeJavaScript(open))
      results.push(await window.webContents.executeJavaScript('Notification.permission'))
    }
    results.push(asked.has('media fixture://main/'), asked.has('notifications fixture://other/'))
    window.destroy()
    return results
  })
  expect(results).toEqual(['open', 'denied', 'NotAllowedError', 'denied', true, true])
})

test('a page sees a Windows program that can draw, and no test', async () => {
  const seen = await fixture.app.run(async ({ BrowserWindow }) => {
    const window = new BrowserWindow({ show: false })
    await window.loadURL('fixture://main/')
    const seen = await window.webContents.executeJavaScript(`({
      agent: /Windows NT 10.* layer-fixture\\/1.2.3 Chrome\\/[\\d.]+ Electron\\//.test(navigator.userAgent),
      system: navigator.userAgentData.platform + navigator.platform,
      isTest: navigator.webdriver,
      draws: Boolean(document.createElement('canvas').getContext('webgl2')),
      isSecure: isSecureContext,
    })`)
    window.destroy()
    return seen
  })
  expect(seen).toEqual({ agent: true, system: 'WindowsWin32', isTest: false, draws: true, isSecure: true })
})

test('stored data of pages can be cleared, of one origin or all', async () => {
  const counts = await fixture.app.run(async ({ BrowserWindow, session }) => {
    const windows = await Promise.all(
      ['one', 'two'].map(async (host) => {
        const window = new BrowserWindow({ show: false })
        await window.loadURL(`fixture://${host}/`)
        await window.webContents.executeJavaScript("localStorage.a = 1; void (document.cookie = 'a=1')")
        return window
      }),
    )
    const count = () =>
      Promise.all(
        windows.map((window) =>
          window.webContents.executeJavaScript('[localStorage.length, document.cookie.length]'),
        ),
      )
    const counts = [await count()]
    await session.defaultSession.clearStorageData({ origin: 'fixture://one' })
    counts.push(await count())
    await session.defaultSession.clearStorageData()
    counts.push(await count())
    return counts
  })
  expect(counts).toEqual([
    [
      [1, 3],
      [1, 3],
    ],
    [
      [0, 0],
      [1, 3],
    ],
    [
      [0, 0],
      [0, 0],
    ],
  ])
})
