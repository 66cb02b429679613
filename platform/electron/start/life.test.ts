import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Driver } from '../fixture/driver.ts'

vi.setConfig({ testTimeout: 60_000, hookTimeout: 30_000 })

let userData: string
let running: Driver[]
beforeEach(() => {
  userData = mkdtempSync(join(tmpdir(), 'norvanta-life-'))
  running = []
})
afterEach(async () => {
  for (const app of running) app.process.kill('SIGTERM')
  await Promise.all(running.map((app) => app.ended))
  rmSync(userData, { recursive: true, force: true })
})

const start = (...args: string[]): Driver => {
  const app = new Driver({ userData, args })
  running.push(app)
  return app
}
const startReady = async (...args: string[]): Promise<Driver> => {
  const app = start(...args)
  await app.told('ready')
  return app
}

const parentOf = (pid: number): number => {
  try {
    const stat = readFileSync(`/proc/${pid}/stat`, 'latin1')
    const [state, parent] = stat.slice(stat.lastIndexOf(')') + 2).split(' ')
    return state === 'Z' ? 0 : Number(parent)
  } catch {
    return 0
  }
}

/** The process and everything that it has started. */
const familyOf = (pid: number | undefined): number[] => {
  const all = readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name))
    .map(Number)
  const family = new Set([pid ?? 0])
  for (let size = 0; size !== family.size; ) {
    size = family.size
    for (const one of all) if (family.has(parentOf(one))) family.add(one)
  }
  return [...family]
}
const living = (family: readonly number[]) => family.filter((pid) => parentOf(pid) > 0)

const openWindow = (app: Driver) =>
  app.run(async ({ BrowserWindow }, _arg, kept: { window: Electron.BrowserWindow }) => {
    kept.window = new BrowserWindow({})
    await kept.window.loadURL('fixture://main/')
  })

test('a second start hands its link to the first and ends', async () => {
  const first = await startReady()
  const second = start('fixture-link://path?a=1')
  expect(await first.told('started')).toEqual([`--user-data-dir=${userData}`, 'fixture-link://path?a=1'])
  expect(await second.ended).toBe(0)
  expect(second.output).toBe('')
})

test('quitting asks everybody in order, and leaves nothing running', async () => {
  const app = await startReady()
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
  expect(existsSync(join(userData, 'host.json'))).toBe(false)
})

test.each([
  ['the main process', (family: readonly number[]) => family[0]],
  [
    'the browser',
    (family: readonly number[]) => family.find((pid) => commandOf(pid).includes('--remote-debugging-pipe')),
  ],
  ['the screen', (family: readonly number[]) => family.find((pid) => commandOf(pid).startsWith('Xvfb'))],
])('when %s dies, everything else ends too', async (_name, pick) => {
  const app = await startReady()
  await openWindow(app)
  await app.run(({ utilityProcess }) => {
    utilityProcess.fork(`${process.argv[1]}/worker.js`)
  })
  const family = familyOf(app.process.pid)
  const victim = pick(family)
  expect(victim).toBeGreaterThan(0)
  process.kill(victim ?? 0, 'SIGKILL')
  expect(await app.ended).not.toBe(0)
  await expect.poll(() => living(family).map(commandOf), { timeout: 10_000 }).toEqual([])
})

const commandOf = (pid: number): string => {
  try {
    return readFileSync(`/proc/${pid}/cmdline`, 'latin1').replaceAll('\0', ' ')
  } catch {
    return ''
  }
}

test('an application that starts for nothing leaves no screen behind', async () => {
  const first = await startReady()
  const second = start()
  let family = familyOf(second.process.pid)
  while (second.process.exitCode === null) {
    family = [...new Set([...family, ...familyOf(second.process.pid)])]
    await new Promise(setImmediate)
  }
  expect(first.process.exitCode).toBe(null)
  await expect.poll(() => living(family).map(commandOf), { timeout: 10_000 }).toEqual([])
})

test('the application ends with the program that listens to it', async () => {
  const app = await startReady()
  app.process.disconnect()
  expect(await app.ended).toBe(1)
})

test('a page that crashes is told, and can be loaded again', async () => {
  const app = await startReady()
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
  const first = await startReady()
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
  expect(statSync(join(userData, 'safe-storage.key')).mode & 0o777).toBe(0o600)

  const second = await startReady()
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
