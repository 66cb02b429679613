import { EventEmitter } from 'node:events'
import type { AutoUpdater, MessageBoxOptions } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AutoUpdateService } from './index.ts'

const order: string[] = []
let box: MessageBoxOptions | null
let answer: (response: number) => void
let updater: EventEmitter & {
  setFeedURL: ReturnType<typeof vi.fn>
  checkForUpdates: ReturnType<typeof vi.fn>
}

const start = (changes: { isPackaged?: boolean; platform?: NodeJS.Platform; disabled?: boolean } = {}) => {
  const { isPackaged = true, platform = 'win32', disabled = false } = changes
  updater = Object.assign(new EventEmitter(), {
    setFeedURL: vi.fn(),
    checkForUpdates: vi.fn(),
    quitAndInstall: () => order.push('install'),
  })
  const service = new AutoUpdateService({
    app: { isPackaged, getVersion: () => '4.6.1', quit: () => void order.push('quit') },
    autoUpdater: updater as unknown as AutoUpdater,
    dialog: {
      showMessageBox: ((options: MessageBoxOptions) => {
        box = options
        return new Promise((resolve) => {
          answer = (response) => resolve({ response, checkboxChecked: false })
        })
      }) as never,
    },
    windows: { setQuitting: (isQuitting) => order.push(`quitting ${isQuitting}`) },
    runtime: { platform, execPath: 'C:\\Norvanta\\Norvanta.exe', arch: 'x64' },
    flags: { disableAutoUpdater: disabled, disableAnalytics: false },
    updateUrl: 'https://updates.example',
  })
  service.checkAndUpdate(async () => {
    order.push('prepare')
    throw new Error('Busy')
  })
  return service
}
const download = (name = '4.7.0') =>
  updater.emit('update-downloaded', {}, 'What is new', name, new Date(), '')

beforeEach(() => {
  vi.useFakeTimers()
  order.length = 0
  box = null
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('updates are looked for half a minute after the start and then every hour', () => {
  start()
  expect(updater.setFeedURL).toHaveBeenCalledWith({ url: 'https://updates.example/update/win32_x64/4.6.1' })
  const checksAfter = (ms: number) => {
    vi.advanceTimersByTime(ms)
    return updater.checkForUpdates.mock.calls.length
  }
  expect([29_999, 1, 3_569_999, 1, 3_600_000].map(checksAfter)).toEqual([0, 1, 1, 2, 3])
})

test.each([{ isPackaged: false }, { disabled: true }])('updates are not looked for with %o', (changes) => {
  start(changes)
  vi.advanceTimersByTime(7_200_000)
  expect(updater.checkForUpdates).not.toHaveBeenCalled()
})

test.each([
  ['win32', 'What is new', ['prepare', 'quitting true', 'install']],
  ['darwin', '4.7.0', ['prepare', 'quitting true', 'install', 'quit']],
] as const)(
  'on %s an update restarts the application when the person wants it',
  async (platform, message, steps) => {
    const service = start({ platform })
    download()
    expect(box).toMatchObject({ message, buttons: ['Restart', 'Later'], cancelId: 1 })
    expect(service.isUpdating).toBe(false)
    answer(0)
    await vi.waitFor(() => expect(order).toEqual(steps))
    expect(service.isUpdating).toBe(true)
  },
)

test('an update can wait, and each version is offered once', async () => {
  const service = start()
  download()
  answer(1)
  await vi.advanceTimersByTimeAsync(0)
  expect(order).toEqual([])
  expect(service.isUpdating).toBe(false)

  box = null
  download()
  expect(box).toBeNull()
  download('4.8.0')
  expect(box).not.toBeNull()
})

test('updates that fail three times in a row are reported once', () => {
  const reports = () => vi.mocked(console.error).mock.calls.filter(([tag]) => tag === '[Problem]:')
  start()
  const fail = (times: number) => {
    for (let time = 0; time < times; time++) updater.emit('error', new Error('Offline'))
    return reports().length
  }
  expect(fail(2)).toBe(0)
  updater.emit('update-not-available')
  expect(fail(2)).toBe(0)
  expect(fail(1)).toBe(1)
  expect(fail(5)).toBe(1)
  download()
  expect(fail(3)).toBe(2)
  expect(reports()[0]?.[2]).toMatchObject({ platform: 'win32', appVersion: '4.6.1', consecutiveFailures: 3 })
})
