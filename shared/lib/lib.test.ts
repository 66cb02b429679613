import { expect, it, vi } from 'vitest'
import { initializeQueue, sharedPromise, systemClock } from './index.ts'

it('the system clock goes on when the computer’s time is set back', () => {
  const before = systemClock.now()
  vi.useFakeTimers({ now: Date.now() - 86_400_000, toFake: ['Date'] })
  expect(systemClock.now()).toBeGreaterThanOrEqual(before)
  vi.useRealTimers()
})

it('a queue runs its tasks one after another, past a failure', async () => {
  const events: string[] = []
  const queue = initializeQueue()
  const task =
    (name: string, fails = false) =>
    async () => {
      events.push(`${name} starts`)
      await new Promise(setImmediate)
      events.push(`${name} ends`)
      if (fails) throw new Error(name)
      return name
    }
  const results = await Promise.allSettled([
    queue.run(task('a', true)),
    queue.run(task('b')),
    queue.run(task('c')),
  ])
  expect(events).toEqual(['a starts', 'a ends', 'b starts', 'b ends', 'c starts', 'c ends'])
  expect(results).toMatchObject([{ reason: new Error('a') }, { value: 'b' }, { value: 'c' }])
})

it('callers of a running task share it, and the next one starts anew, also after a failure', async () => {
  let runs = 0
  const load = sharedPromise(async () => {
    runs++
    await new Promise(setImmediate)
    if (runs === 1) throw new Error('first')
    return runs
  })
  const first = await Promise.allSettled([load(), load()])
  expect(first.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(await Promise.all([load(), load()])).toEqual([2, 2])
})

it('a timer for longer than a month goes off late, and not at once', () => {
  vi.useFakeTimers()
  const callback = vi.fn()
  const cancel = systemClock.after(1e12, callback)
  vi.advanceTimersByTime(60 * 60_000)
  expect(callback).not.toHaveBeenCalled()
  cancel()
  vi.useRealTimers()
})
