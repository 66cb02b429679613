import { expect, test } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import { IdleReleaseTimer, runAfterStartupSettles } from './index.ts'

const MINUTE = 60_000

test('what nobody needs is released ten minutes after it was last asked for, unless it is busy then', async () => {
  const clock = new FakeClock()
  const start = clock.now()
  const released: number[] = []
  let isBusy = true
  const timer = new IdleReleaseTimer({
    release: () => released.push((clock.now() - start) / MINUTE),
    isBusy: () => isBusy,
    clock,
  })
  timer.schedule()
  await clock.pass(5 * MINUTE)
  timer.schedule()
  await clock.pass(10 * MINUTE)
  isBusy = false
  await clock.pass(20 * MINUTE)
  expect([released, timer.isScheduled]).toEqual([[25], false])
  timer.schedule()
  timer.cancel()
  await clock.pass(20 * MINUTE)
  expect(released).toEqual([25])
})

test.each([
  [30, 60_000],
  [120, 0],
])('after %i s work that can wait does so for %i ms more', async (uptime, delay) => {
  const clock = new FakeClock()
  const began = clock.now()
  let doneAt = 0
  runAfterStartupSettles(() => (doneAt = clock.now()), uptime, clock)
  await clock.pass(90_000)
  expect(doneAt - began).toBe(delay)
})
