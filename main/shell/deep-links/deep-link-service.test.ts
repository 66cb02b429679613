import { resolve } from 'node:path'
import type { BrowserWindow } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DeepLinkService, findDeepLink, type Launch } from './deep-link-service.ts'

const page = 'norvanta-app://app/'
const installed: Launch = { platform: 'win32', execPath: 'C:\\Norvanta.exe', argv: ['C:\\Norvanta.exe'] }

const createDesktop = (launch: Launch = installed, isAwaited?: (link: string) => boolean) => {
  const registered: unknown[][] = []
  const contents = {
    url: `${page}#/`,
    loading: false,
    loads: [] as string[],
    sent: [] as unknown[][],
    getURL: () => contents.url,
    isLoadingMainFrame: () => contents.loading,
    loadURL: async (url: string) => void contents.loads.push(url),
    send: (...message: unknown[]) => void contents.sent.push(message),
  }
  const windows = {
    mainWindow: { webContents: contents, isDestroyed: () => false } as unknown as BrowserWindow | null,
    initializeWindows: vi.fn(),
    showMainWindow: vi.fn(),
  }
  const app = { setAsDefaultProtocolClient: (...client: unknown[]) => registered.push(client) > 0 }
  return { contents, windows, registered, service: new DeepLinkService(app, windows, launch, isAwaited) }
}

let log: unknown[][]

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  log = []
  for (const level of ['info', 'error'] as const)
    vi.spyOn(console, level).mockImplementation((...line) => void log.push(line))
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('a sign-in that comes back replaces the outside page at once, and its code stays out of the log', async () => {
  const { contents, windows, service } = createDesktop()
  contents.url = 'https://id.example/signin'
  await service.handleDeepLink('norvanta://authcallback?code=hunter2')
  expect(contents.loads).toEqual([`${page}#/authcallback?code=hunter2`])
  expect(windows.showMainWindow).toHaveBeenCalledOnce()
  expect(log).toEqual([['[DeepLinkService]:', 'Received deep link:', 'norvanta://authcallback']])
})

test("the interface's own page is told the route after a second, in the order of the links", async () => {
  const { contents, windows, service } = createDesktop()
  const both = [service.handleDeepLink('norvanta://a'), service.handleDeepLink('norvanta://b')]
  await vi.advanceTimersByTimeAsync(999)
  expect(contents.sent).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  await Promise.all(both)
  expect(contents.sent).toEqual([
    ['shell-navigate', '/a'],
    ['shell-navigate', '/b'],
  ])
  expect([contents.loads, windows.showMainWindow.mock.calls.length]).toEqual([[], 2])
})

test('a link for a page that is still loading is loaded with it', async () => {
  const { contents, service } = createDesktop()
  contents.loading = true
  await service.handleDeepLink('norvanta://settings')
  expect([contents.loads, contents.sent]).toEqual([[`${page}#/settings`], []])
})

test('a link that somebody waits for changes no page', async () => {
  const { contents, windows, service } = createDesktop(installed, (link) => link.includes('state=mine'))
  await service.handleDeepLink('norvanta://app/open?code=hunter2&state=mine')
  expect([contents.loads, contents.sent]).toEqual([[], []])
  expect(windows.showMainWindow).toHaveBeenCalledOnce()
})

test('a link that leads nowhere creates and shows the main window and is reported by its length', async () => {
  const { windows, service } = createDesktop()
  windows.mainWindow = null
  await service.handleDeepLink('norvanta://https://evil.example/?code=hunter2')
  expect(windows.initializeWindows).toHaveBeenCalledOnce()
  expect(windows.showMainWindow).toHaveBeenCalledOnce()
  expect(JSON.stringify(log)).toContain('"linkLength":45')
  expect(JSON.stringify(log)).not.toContain('hunter2')
})

test.each([
  'overlay/devices/a/panel?startVoice=true',
  'Command-Feed',
  'browser-window',
  '%6fverlay/devices/a/panel',
  'x/../%2Foverlay/a',
  '%E0%A4%A',
])('a link to %s, which other windows show, leaves the main window as it is', async (rest) => {
  const { contents, windows, service } = createDesktop()
  contents.loading = true
  await service.handleDeepLink(`norvanta://${rest}`)
  expect(contents.loads).toEqual([])
  expect(windows.showMainWindow).toHaveBeenCalledOnce()
})

test('a link that comes too early is shown once, when the start-up says so', async () => {
  const { contents, service } = createDesktop()
  contents.loading = true
  service.receiveDeepLink('norvanta://early')
  expect(contents.loads).toEqual([])
  service.openPendingDeepLink()
  service.openPendingDeepLink()
  service.receiveDeepLink('norvanta://late')
  expect(contents.loads).toEqual([`${page}#/early`, `${page}#/late`])
})

test.each<[string, Launch, unknown[][]]>([
  ['an installed build', installed, [['norvanta'], ['tavicor']]],
  [
    'a run from the source folder',
    { ...installed, defaultApp: true, argv: ['electron', '/src/norvanta'] },
    [
      ['norvanta', installed.execPath, [resolve('/src/norvanta')]],
      ['tavicor', installed.execPath, [resolve('/src/norvanta')]],
    ],
  ],
  ['a launcher without a script', { ...installed, defaultApp: true, argv: ['electron'] }, []],
  ['a Store package', { ...installed, execPath: 'C:\\WindowsApps\\N_1_x_y_z\\Norvanta.exe' }, []],
])('%s registers its schemes once', (_name, launch, expected) => {
  const { service, registered } = createDesktop(launch)
  service.initializeDeeplinks()
  service.initializeDeeplinks()
  expect(registered).toEqual(expected)
})

test('the link is found among the arguments of a start', () => {
  expect(findDeepLink(['norvanta.exe', '--flag', 'NORVANTA://home'])).toBe('NORVANTA://home')
  expect(findDeepLink(['/opt/norvanta', 'https://norvanta.example'])).toBeUndefined()
})
