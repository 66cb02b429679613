import type { BrowserWindow } from 'electron'
import { beforeEach, describe, expect, it } from 'vitest'
import type { KeyboardResult, KeyboardWorkerMessage, KeyboardWorkerRequest } from '#main/keyboardWorker'
import { FakeClock, fakeFork } from '#main/shell/testing'
import { KeyboardWorkerChannel } from './keyboard-worker-channel.ts'

let clock: FakeClock
let forks: ReturnType<typeof fakeFork<KeyboardWorkerRequest>>
let channel: KeyboardWorkerChannel
let results: KeyboardResult[]
let told: unknown[]
let copied: string[]
let isTrusted: boolean
let platform: NodeJS.Platform
let panelWindow: BrowserWindow | null
let noted: unknown

const window = {
  isDestroyed: () => false,
  webContents: { send: (_channel: string, status: unknown) => told.push(status) },
} as unknown as BrowserWindow

type FakeProcess = ReturnType<typeof forks.latest>
const say = (process: FakeProcess, message: KeyboardWorkerMessage) => process.emit('message', message)
const answer = (process: FakeProcess, result: Omit<KeyboardResult, 'type'>) =>
  say(process, { type: 'result', ...result })
const settle = () => new Promise(setImmediate)
const press = (operationId: string, keys = ['w']) =>
  channel.postMessage({ type: 'press-keys', keys, holdTimeMs: 0, isLatch: true, operationId })
const releasedBy = (process: FakeProcess | undefined) =>
  process?.received.flatMap((request) => (request.type === 'release-keys' ? [request.keys] : []))

/** Starts the worker and has it ready. */
const start = async (): Promise<FakeProcess> => {
  const started = channel.initialize()
  say(forks.latest(), { type: 'ready' })
  await started
  return forks.latest()
}

beforeEach(() => {
  clock = new FakeClock()
  forks = fakeFork()
  results = []
  told = []
  copied = []
  isTrusted = true
  platform = 'win32'
  panelWindow = window
  noted = undefined
  build()
})

/** The main process begins. */
const build = () => {
  channel = new KeyboardWorkerChannel({
    fork: forks.fork,
    windows: {
      get panelWindow() {
        return panelWindow
      },
      mainWindow: null,
    },
    clipboard: { writeText: async (text) => void copied.push(text) },
    get platform() {
      return platform
    },
    systemPreferences: { isTrustedAccessibilityClient: () => isTrusted },
    heldKeysFile: {
      readSync: () => noted,
      async write(keys) {
        noted = keys
      },
    },
    clock,
  })
  channel.onResult((result) => results.push(result))
}

describe('keys that a dead worker left down', () => {
  it('go up at once, those of unanswered requests too', async () => {
    const worker = await start()
    press('1', ['shift'])
    answer(worker, { operationId: '1', success: true, heldKeys: ['shift'] })
    press('2', ['w'])
    channel.postMessage({ type: 'click-mouse', button: 'left', operationId: '3' })
    worker.emit('exit', 137)
    expect(results.at(-1)).toEqual({ type: 'result', operationId: '3', success: false })

    const helper = forks.latest()
    expect(helper).not.toBe(worker)
    say(helper, { type: 'ready' })
    await settle()
    expect(releasedBy(helper)).toEqual([['shift', 'w', 'mouse_left']])
    answer(helper, { success: true })
    await settle()
    expect(helper.received.at(-1)).toEqual({ type: 'terminate' })

    await clock.pass(3000)
    say(forks.latest(), { type: 'ready' })
    expect(releasedBy(forks.latest())).toEqual([])
  })

  it('go up with the next start when the whole application was killed', async () => {
    const worker = await start()
    press('1', ['ctrl'])
    channel.postMessage({ type: 'press-keys', keys: ['a'], holdTimeMs: 0, isLatch: false, operationId: '2' })
    await settle()
    expect(noted, 'a tap is over before it could be noted').toEqual(['ctrl'])

    build()
    const next = await start()
    expect(next).not.toBe(worker)
    expect(releasedBy(next)).toEqual([['ctrl']])
    answer(next, { success: true, heldKeys: [] })
    await settle()
    expect(noted).toEqual([])
  })

  it('go up when it hangs, and soon when somebody wants everything to stop', async () => {
    const worker = await start()
    press('1', ['ctrl'])
    answer(worker, { operationId: '1', success: true, heldKeys: ['ctrl'] })
    for (let second = 0; second < 60; second += 10) {
      await clock.pass(10_000)
      if (second < 30) say(worker, { type: 'still-there' })
      else if (second === 30) expect(worker.killed).toBe(0)
    }
    expect(worker.killed).toBe(1)
    worker.emit('exit', 137)
    await clock.pass(3000)
    const next = forks.latest()
    say(next, { type: 'ready' })
    expect(releasedBy(next)).toEqual([['ctrl']])

    channel.postMessage({ type: 'release-all', operationId: '2' })
    await clock.pass(3000)
    expect(next.killed).toBe(1)
  })

  it('go up although the helper dies as well, and by the next worker at the latest', async () => {
    const worker = await start()
    press('1')
    worker.emit('exit', 1)
    for (let helper = 0; helper < 3; helper++) {
      forks.latest().emit('exit', 137)
      await settle()
    }
    expect(forks.processes).toHaveLength(4)
    await clock.pass(3000)
    say(forks.latest(), { type: 'ready' })
    expect(releasedBy(forks.latest())).toEqual([['w']])
  })

  it('find a helper that is ready when they were held for a while, and only then', async () => {
    const worker = await start()
    press('1')
    answer(worker, { operationId: '1', success: true, heldKeys: ['w'] })
    await clock.pass(300)
    const [, helper] = forks.processes
    if (!helper) throw new Error('Nobody stands by')
    say(helper, { type: 'ready' })
    worker.emit('exit', 137)
    await settle()
    expect(releasedBy(helper)).toEqual([['w']])
    answer(helper, { success: true })
    await clock.pass(3000)
    say(forks.latest(), { type: 'ready' })

    const count = forks.processes.length
    press('2')
    answer(forks.latest(), { operationId: '2', success: true, heldKeys: [] })
    await clock.pass(10_000)
    expect(forks.processes).toHaveLength(count)
  })
})

describe('a worker that fails', () => {
  it('is given up after ten restarts, and comes back with a request after half a minute', async () => {
    const failure = channel.initialize().catch(({ message }: Error) => message)
    for (let start = 0; start <= 10; start++) {
      expect(forks.processes).toHaveLength(start + 1)
      await clock.pass(10_000)
      expect(forks.latest().killed).toBe(1)
      forks.latest().emit('exit', 137)
      await clock.pass(3000)
    }
    expect(await failure).toBe('Keyboard worker initialization timeout')
    expect(forks.processes).toHaveLength(11)
    expect(told.at(-1)).toEqual({ status: 'unavailable', isRecovering: false, reason: 'worker' })

    expect(press('1')).toBe(false)
    expect(forks.processes).toHaveLength(11)
    await clock.pass(30_000)
    expect(press('2')).toBe(false)
    expect(forks.processes).toHaveLength(12)
    say(forks.latest(), { type: 'ready' })
    expect(told.at(-1)).toEqual({ status: 'ready', isRecovering: false, reason: 'worker' })
    expect(press('3')).toBe(true)
  })

  it('is told once, and again when no window heard it', async () => {
    panelWindow = null
    press('1')
    panelWindow = window
    press('2')
    press('3')
    channel.postMessage({ type: 'release-all' })
    expect(told).toEqual([{ status: 'unavailable', isRecovering: true, reason: 'worker' }])
  })

  it('that ends well stays away until somebody needs it', async () => {
    const worker = await start()
    worker.emit('exit', 0)
    await clock.pass(29_000)
    press('1')
    expect(forks.processes).toHaveLength(1)
    await clock.pass(1000)
    press('2')
    expect(forks.processes).toHaveLength(2)
  })
})

it('after a termination nothing starts or complains until it is started again', async () => {
  const worker = await start()
  const ended = channel.terminateProcess()
  expect(worker.received).toEqual([{ type: 'terminate' }])
  worker.emit('exit', 0)
  await ended
  await clock.pass(60_000)
  expect(press('1')).toBe(false)
  expect([forks.processes.length, told]).toEqual([1, []])
  await start()
  expect(press('2')).toBe(true)
})

it('a termination right after a crash waits for the keys, and no worker follows', async () => {
  const worker = await start()
  press('1')
  worker.emit('exit', 139)
  let hasEnded = false
  const ended = channel.terminateProcess().then(() => {
    hasEnded = true
  })
  say(forks.latest(), { type: 'ready' })
  await settle()
  expect([releasedBy(forks.latest()), hasEnded]).toEqual([[['w']], false])
  answer(forks.latest(), { success: true })
  await ended
  const count = forks.processes.length
  await clock.pass(10_000)
  expect(forks.processes).toHaveLength(count)
})

it.each([
  ['hangs', (_worker: FakeProcess) => clock.pass(1000)],
  ['crashes', async (worker: FakeProcess) => void worker.emit('exit', 139)],
])('a worker that %s when it is to end leaves no key down', async (_how, fail) => {
  const worker = await start()
  press('1', ['ctrl'])
  answer(worker, { operationId: '1', success: true, heldKeys: ['ctrl'] })
  await clock.pass(300)
  const helper = forks.latest()
  say(helper, { type: 'ready' })
  let hasEnded = false
  const ended = channel.terminateProcess().then(() => {
    hasEnded = true
  })
  await fail(worker)
  await settle()
  expect([releasedBy(helper), hasEnded, noted]).toEqual([[['ctrl']], false, ['ctrl']])
  answer(helper, { success: true })
  await ended
  expect(noted).toEqual([])
})

it('macOS without permission gets nothing but releases, and the rest from the moment it grants it', async () => {
  platform = 'darwin'
  const worker = await start()
  isTrusted = false
  await clock.pass(5000)
  expect([press('1'), press('2')]).toEqual([false, false])
  const release = { type: 'release-keys', keys: ['shift'] } as const
  expect(channel.postMessage(release), 'Nothing is down').toBe(false)
  channel.postMessage({ type: 'release-all' })
  const received = () => worker.received.filter(({ type }) => type !== 'are-you-there')
  expect(received()).toEqual([{ type: 'release-all' }])
  expect(told).toEqual([{ status: 'unavailable', isRecovering: false, reason: 'permission' }])
  isTrusted = true
  expect(press('3', ['shift'])).toBe(true)
  const ready = { status: 'ready', isRecovering: false, reason: 'worker' }
  expect(told.at(-1)).toEqual(ready)

  // Taken away in the middle of it, and granted again without another try.
  isTrusted = false
  await clock.pass(5000)
  channel.postMessage(release)
  expect(received().at(-1)).toEqual(release)
  press('4')
  expect(told.at(-1)).toMatchObject({ status: 'unavailable' })
  isTrusted = true
  await clock.pass(2000)
  expect(told.at(-1)).toEqual(ready)
})

it('the clipboard is used without the worker', async () => {
  channel.postMessage({ type: 'copy', content: 'text', operationId: '1' })
  channel.postMessage({ type: 'clear-clipboard', operationId: '2' })
  await settle()
  expect(copied).toEqual(['text', ''])
  expect(results.map(({ operationId, success }) => [operationId, success])).toEqual([
    ['1', true],
    ['2', true],
  ])
})
