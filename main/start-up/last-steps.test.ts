import { afterEach, expect, test, vi } from 'vitest'
import { finish } from './last-steps.ts'
import type { Services } from './services.ts'

afterEach(() => vi.useRealTimers())

test('the application waits for what its services still have to do, past those that fail or hang', async () => {
  vi.useFakeTimers()
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const events: string[] = []
  const services = {} as Services
  const step = (failure: string, run: () => unknown, isNeeded = true) => ({
    failure,
    run,
    isNeeded: () => isNeeded,
  })
  const idle = step('never said', () => events.push('idle'), false)
  expect(finish(services, [idle])).toBeNull()

  const finished = finish(services, [
    idle,
    step('hangs', () => new Promise(() => undefined)),
    step('fails', () => {
      throw new Error('no')
    }),
    step('never said', async () => events.push('done')),
  ])?.then(() => events.push('end'))
  await vi.advanceTimersByTimeAsync(1999)
  expect(events).toEqual(['done'])
  await vi.advanceTimersByTimeAsync(1)
  await finished
  expect(events).toEqual(['done', 'end'])
  expect(log.mock.calls.map(([, message]) => message)).toEqual(['fails', 'hangs'])
})
