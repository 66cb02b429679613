import { beforeEach, expect, test } from 'vitest'
import { FakeClock, fakeFork } from '#main/shell/testing'
import { OwnedWorker, TERMINATION_TIMEOUT, type WorkerExit } from './owned-worker.ts'

let clock: FakeClock
let forks: ReturnType<typeof fakeFork<string>>
let exits: WorkerExit[]
let heard: string[]
let worker: OwnedWorker<string, string>

beforeEach(() => {
  clock = new FakeClock()
  forks = fakeFork<string>()
  exits = []
  heard = []
  worker = new OwnedWorker<string, string>({
    fork: forks.fork,
    terminateRequest: 'end',
    isReady: (message) => message === 'ready',
    isTerminated: (message) => message === 'done',
    readyTimeoutMs: 10_000,
    clock,
    onStart: () => worker.postMessage('hello'),
    onStartFailure: () => heard.push('no fork'),
    onMessage: (message) => heard.push(message),
    onExit: (exit) => exits.push(exit),
  })
})

const crash = () => forks.latest().emit('exit', 139)

test('a crash brings a new worker after 3 s, ten times in a row, and being ready starts the count anew', async () => {
  expect(worker.start()).toBe(worker.start())
  forks.latest().emit('message', 'ready')
  expect(await worker.start()).toBe('ready')
  crash()
  await clock.pass(2999)
  expect(forks.processes).toHaveLength(1)
  await clock.pass(1)
  forks.latest().emit('message', 'ready')

  for (let attempt = 1; attempt <= 10; attempt++) {
    crash()
    expect(exits.at(-1)).toEqual({ code: 139, isExpected: false, restart: attempt })
    await clock.pass(3000)
    expect(forks.latest().received).toEqual(['hello'])
  }
  crash()
  expect(exits.at(-1)).toEqual({ code: 139, isExpected: false })
  await clock.pass(3_600_000)
  expect(forks.processes).toHaveLength(12)

  void worker.start()
  crash()
  expect(exits.at(-1)?.restart).toBeUndefined()
  worker.forgetRestarts()
  void worker.start()
  crash()
  expect(exits.at(-1)?.restart).toBe(1)
})

test('a worker that is late or hangs is ended and counts as crashed, whatever code it leaves', async () => {
  const started = worker.start()
  await clock.pass(10_000)
  expect(await started).toBe('timeout')
  expect(forks.latest().killed).toBe(1)
  forks.latest().emit('exit', 0)
  expect(exits).toEqual([{ code: 0, isExpected: false, restart: 1 }])

  await clock.pass(3000)
  forks.latest().emit('message', 'ready')
  await clock.pass(60_000)
  expect(forks.latest().killed).toBe(0)
  worker.kill()
  forks.latest().emit('exit', 0)
  expect(exits.at(-1)?.restart).toBe(1)
})

test('a worker that leaves in good order or was asked to isn’t started again', async () => {
  void worker.start()
  forks.latest().emit('exit', 0)
  expect(exits).toEqual([{ code: 0, isExpected: true }])

  void worker.start()
  const ended = worker.terminate()
  expect([worker.isRunning, worker.postMessage('too late')]).toEqual([false, false])
  expect(forks.latest().received).toEqual(['hello', 'end'])
  forks.latest().emit('message', 'done')
  expect(forks.latest().killed).toBe(1)
  forks.latest().emit('exit', 143)
  await ended
  expect(exits.at(-1)).toEqual({ code: 143, isExpected: true })

  void worker.start()
  crash()
  await worker.terminate()
  await clock.pass(60_000)
  expect(forks.processes).toHaveLength(3)
})

test('a worker that doesn’t end is ended by force after a minute', async () => {
  void worker.start()
  const ended = worker.terminate()
  await clock.pass(TERMINATION_TIMEOUT)
  await ended
  expect(forks.latest().killed).toBe(1)
  expect(exits).toEqual([{ isExpected: true, isForced: true }])
  crash()
  expect(exits).toHaveLength(1)
})

test('a former worker never touches the one that took its place', async () => {
  void worker.start()
  const [former] = forks.processes
  const ended = worker.terminate()
  void worker.start()
  expect(exits).toEqual([{ isExpected: true, isForced: false }])
  forks.latest().emit('message', 'ready')

  former?.emit('message', 'a late answer')
  former?.emit('message', 'done')
  expect(former?.killed).toBe(1)
  former?.emit('exit', 143)
  await ended
  await clock.pass(TERMINATION_TIMEOUT)
  expect(worker.isReady).toBe(true)
  expect(forks.latest().killed).toBe(0)
  expect(heard).toEqual(['ready'])
  expect([exits.length, forks.processes.length]).toEqual([1, 2])
})

test('a worker without restarts and without a last request stays away after a crash, and ends at once', async () => {
  worker = new OwnedWorker<string, string>({
    fork: forks.fork,
    isReady: () => true,
    restartAttempts: 0,
    clock,
    onStartFailure: () => undefined,
    onMessage: () => undefined,
    onExit: (exit) => exits.push(exit),
  })
  void worker.start()
  crash()
  await clock.pass(3_600_000)
  expect([exits, forks.processes.length]).toEqual([[{ code: 139, isExpected: false }], 1])

  void worker.start()
  const ended = worker.terminate()
  expect([forks.latest().killed, forks.latest().received]).toEqual([1, []])
  forks.latest().emit('exit', 143)
  await ended
  expect(exits.at(-1)).toEqual({ code: 143, isExpected: true })
})
