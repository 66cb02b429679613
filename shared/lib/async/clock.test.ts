import { expect, test, vi } from 'vitest'
import { systemClock, wait } from './clock.ts'

test('a wait ends with its time or its signal, and leaves nothing behind', async () => {
  vi.useFakeTimers()
  const control = new AbortController()
  const stopped = wait(systemClock, 1000, control.signal)
  const whole = wait(systemClock, 500, control.signal)
  vi.advanceTimersByTime(500)
  await whole
  control.abort(new Error('Workflow stopped'))
  await expect(stopped).rejects.toThrow('Workflow stopped')
  await expect(wait(systemClock, 1000, control.signal)).rejects.toThrow('Workflow stopped')
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})
