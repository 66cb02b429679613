import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DockVisibility } from './dock-visibility.ts'

let visible: boolean
const flips: [string, number][] = []
const dock = {
  hide: () => {
    visible = false
    flips.push(['hide', Date.now()])
  },
  show: async () => {
    visible = true
    flips.push(['show', Date.now()])
  },
  isVisible: () => visible,
}

beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
  visible = true
  flips.length = 0
})

afterEach(() => void vi.useRealTimers())

test('steps that arrive close together share one hidden period, which a failing one leaves intact', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const visibility = new DockVisibility(dock)
  const hiddenAt: [string, boolean][] = []
  visibility.runWhileHidden(() => {
    hiddenAt.push(['first', !visible])
    throw new Error('No window')
  })
  vi.advanceTimersByTime(100)
  visibility.runWhileHidden(() => hiddenAt.push(['second', !visible]))
  expect(hiddenAt).toEqual([
    ['first', true],
    ['second', true],
  ])
  vi.advanceTimersByTime(10_000)
  expect(flips).toEqual([
    ['hide', 0],
    ['show', 1100],
  ])
})

test('the icon is never flipped twice within the interval', () => {
  const visibility = new DockVisibility(dock)
  visibility.runWhileHidden(() => undefined)
  vi.advanceTimersByTime(1200)
  visibility.runWhileHidden(() => undefined)
  visible = false
  visibility.ensureVisible()
  vi.advanceTimersByTime(10_000)
  expect(flips).toEqual([
    ['hide', 0],
    ['show', 1100],
    ['hide', 2200],
    ['show', 3300],
  ])
})

test('an icon that is missing comes back, and without a dock steps run at once', () => {
  visible = false
  new DockVisibility(dock).ensureVisible()
  vi.runAllTimers()
  expect(visible).toBe(true)

  const step = vi.fn()
  new DockVisibility(undefined).runWhileHidden(step)
  expect(step).toHaveBeenCalledOnce()
})
