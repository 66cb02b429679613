// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { awaitTarget } from './await-target.ts'

it.each([
  ['at rest', 0, false],
  ['that is busy', 1000, true],
])('waits on a page %s for what comes after ten seconds', (_, busyMs, isFound) => {
  vi.useFakeTimers()
  vi.stubGlobal('requestIdleCallback', (look: () => void) => setTimeout(look, busyMs))
  vi.stubGlobal('cancelIdleCallback', clearTimeout)
  const tell = vi.fn()
  awaitTarget('#late', tell)
  vi.advanceTimersByTime(10_000)
  document.body.innerHTML = '<button id="late">Late</button>'
  vi.advanceTimersByTime(30_000)
  expect(tell.mock.calls).toEqual([[isFound]])
})
