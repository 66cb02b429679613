import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { describeUiChange, describeUiState, UiStateTracker } from './index.ts'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

it('keeps what is in front and wakes everybody who waits for a change', async () => {
  const tracker = new UiStateTracker()
  tracker.appChanged({ appName: 'Chrome', title: 'News', domain: 'a.example' })
  const waits = [tracker.waitForChange(1, 1000), tracker.waitForChange(1, 5000)]
  tracker.viewChanged({ domain: undefined })
  expect(tracker.current).toEqual({ appName: 'Chrome', title: 'News', domain: undefined })
  await vi.advanceTimersByTimeAsync(250)
  expect(await Promise.all(waits)).toEqual([true, true])

  const late = tracker.waitForChange(1, 10_000)
  await vi.advanceTimersByTimeAsync(250)
  expect(await late).toBe(true)
  const nothing = tracker.waitForChange(2, 1000)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await nothing).toBe(false)
  expect(vi.getTimerCount()).toBe(0)
})

const chrome = { appName: 'Google Chrome', title: 'News', domain: 'a.example' }
const editor = { appName: 'Editor', title: 'Notes' }

it.each([
  [chrome, 'Google Chrome on a.example — "News"'],
  [{ ...chrome, title: 'google chrome' }, 'Google Chrome on a.example'],
  [{ ...editor, domain: 'a.example' }, 'Editor — "Notes"'],
  [{ title: 'Notes' }, '"Notes"'],
  [{}, 'the current app'],
])('describes %j', (state, text) => {
  expect(describeUiState(state)).toBe(text)
})

it.each([
  [editor, chrome, 'Now in Google Chrome on a.example — "News".'],
  [chrome, { ...chrome, domain: 'b.example' }, 'The page changed to b.example — "News".'],
  [chrome, { ...chrome, title: 'Maps' }, 'The page is now "Maps".'],
  [
    editor,
    { ...editor, title: 'notes' },
    'The window is now "notes" (a new window or dialog may have opened).',
  ],
  [editor, editor, null],
  [editor, {}, null],
])('tells what changed from %j to %j', (before, after, text) => {
  expect(describeUiChange(before, after)).toBe(text)
})
