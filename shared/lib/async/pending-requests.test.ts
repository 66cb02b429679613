import { expect, it, vi } from 'vitest'
import { PendingRequests } from '../index.ts'

it('brings each answer to its waiter once, and none is left behind', async () => {
  const pending = new PendingRequests<string>()
  const [one, two] = [pending.wait('1'), pending.wait('2')]
  expect(() => pending.wait('1')).toThrow()
  expect([pending.settle('1', 'a'), pending.settle('1', 'again'), pending.settle('3', 'x')]).toEqual([
    true,
    false,
    false,
  ])
  pending.settleAll('gone')
  expect(await Promise.all([one, two])).toEqual(['a', 'gone'])
  expect(pending.size).toBe(0)
})

it('gives up after its time or an abort, unless the caller would rather wait', async () => {
  vi.useFakeTimers()
  const pending = new PendingRequests<string>()
  const late = pending.wait('late', { timeoutMs: 100, giveUp: (reason) => reason })
  const patient = vi.fn(() => undefined)
  const waiting = pending.wait('patient', { timeoutMs: 100, giveUp: patient })
  const control = new AbortController()
  const stopped = pending.wait('stopped', { signal: control.signal, giveUp: (reason) => reason })
  vi.advanceTimersByTime(100)
  control.abort()
  expect(await Promise.all([late, stopped])).toEqual(['timeout', 'abort'])
  expect(await pending.wait('early', { signal: control.signal, giveUp: (reason) => reason })).toBe('abort')

  expect([patient.mock.calls.length, pending.size]).toEqual([1, 1])
  pending.settle('patient', 'at last')
  expect(await waiting).toBe('at last')
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})
