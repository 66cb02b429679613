import { existsSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { commandOf, familyOf, living } from '../fixture/processes.ts'
import { openWindow, TestStarts } from '../fixture/test-starts.ts'

const starts = new TestStarts()

test('a second start hands its link to the first and ends', async () => {
  const first = await starts.startReady()
  const second = starts.start('fixture-link://path?a=1')
  expect(await first.told('started')).toEqual([
    `--user-data-dir=${starts.userData}`,
    'fixture-link://path?a=1',
  ])
  expect(await second.ended).toBe(0)
  expect(second.output).toBe('')
})

test('an application learns which graphics cards there are', async () => {
  const app = await starts.startReady()
  const { gpuDevice } = (await app.run(({ app }) => app.getGPUInfo('basic'))) as { gpuDevice: object[] }
  for (const device of gpuDevice)
    expect(device).toMatchObject({ vendorId: expect.any(Number), deviceId: expect.any(Number) })
})

test('quitting asks everybody in order, and leaves nothing running', async () => {
  const app = await starts.startReady()
  await openWindow(app)
  const family = familyOf(app.process.pid)
  expect(family.length).toBeGreaterThan(6)
  await app.run(({ app }, _arg, kept: { window: Electron.BrowserWindow; calls: string[] }) => {
    let refusals = 1
    app.on('before-quit', () => console.log('before-quit'))
    kept.window.on('close', (event) => {
      if (refusals-- > 0) event.preventDefault()
      console.log('close')
    })
    kept.window.on('closed', () => console.log('closed'))
    app.on('will-quit', () => console.log('will-quit'))
    app.on('quit', (_event, code) => console.log('quit', code))
    setImmediate(() => {
      app.quit()
      console.log('stays')
      app.quit()
    })
  })
  expect(await app.ended).toBe(0)
  expect(app.output.trim().split('\n').slice(1)).toEqual([
    'before-quit',
    'close',
    'stays',
    'before-quit',
    'close',
    'closed',
    'will-quit',
    'quit 0',
  ])
  await expect.poll(() => living(family)).toEqual([])
  expect(existsSync(join(starts.userData, 'host.json'))).toBe(false)
})

test('an application that relaunches comes back with its data and new arguments', async () => {
  const first = await starts.startReady()
  await first.run(({ app }) => {
    app.relaunch({ args: [...process.argv.slice(1), '--again'] })
    setImmediate(() => app.quit())
  })
  expect(await first.ended).toBe(0)
  const note = join(starts.userData, 'host.json')
  await expect.poll(() => existsSync(note)).toBe(true)
  const { pid } = JSON.parse(readFileSync(note, 'utf8')) as { pid: number }
  expect(commandOf(pid)).toContain('--again')
  expect(pid).not.toBe(first.process.pid)
  process.kill(pid, 'SIGTERM')
  await expect.poll(() => living([pid])).toEqual([])
})

test('a page that crashes is told, and can be loaded again', async () => {
  const app = await starts.startReady()
  await openWindow(app)
  const result = await app.run(async (_electron, _arg, kept: { window: Electron.BrowserWindow }) => {
    const { webContents } = kept.window
    const pending = webContents.executeJavaScript('new Promise(() => {})').catch(() => 'rejected')
    const gone = new Promise<string>((resolve) =>
      webContents.once('render-process-gone', (_event, { reason }) => resolve(reason)),
    )
    webContents.forcefullyCrashRenderer()
    const seen = [await gone, webContents.isCrashed(), await pending]
    const loaded = new Promise<void>((resolve) => webContents.once('did-finish-load', () => resolve()))
    webContents.reload()
    await loaded
    return [...seen, webContents.isCrashed(), await webContents.executeJavaScript('document.title')]
  })
  expect(result).toEqual(['crashed', true, 'rejected', false, '/'])
})

test('what pages and the application store lasts from one run to the next', async () => {
  const first = await starts.startReady()
  await openWindow(first)
  const secret = await first.run(
    async ({ safeStorage, app }, _arg, kept: { window: Electron.BrowserWindow }) => {
      await kept.window.webContents.executeJavaScript("localStorage.kept = 'yes'")
      const secret = safeStorage.encryptString('wörld')
      setImmediate(() => app.quit())
      return secret
    },
  )
  await first.ended
  expect(Buffer.from(secret).includes('rld')).toBe(false)
  expect(statSync(join(starts.userData, 'safe-storage.key')).mode & 0o777).toBe(0o600)

  const second = await starts.startReady()
  await openWindow(second)
  const seen = await second.run(
    async ({ safeStorage }, secret, kept: { window: Electron.BrowserWindow }) => [
      await kept.window.webContents.executeJavaScript('localStorage.kept'),
      safeStorage.decryptString(Buffer.from(secret)),
    ],
    secret,
  )
  expect(seen).toEqual(['yes', 'wörld'])
})
