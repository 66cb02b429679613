import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { publish } from '#shared/events'
import { followAlertTopics, useAlertsStore } from './alerts-store.ts'

const { addBanner, removeBanner, showError } = useAlertsStore.getState()
const titles = () => useAlertsStore.getState().bannersArray.map(({ title }) => title)

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.runAllTimers()
  vi.useRealTimers()
  useAlertsStore.setState(useAlertsStore.getInitialState())
})

test('a toast shows for its whole time, also when it has taken the place of another', () => {
  showError('first')
  vi.advanceTimersByTime(3000)
  showError('second')
  expect(useAlertsStore.getState().error).toBe('second')
  vi.advanceTimersByTime(4999)
  expect(useAlertsStore.getState().error).toBe('second')
  vi.advanceTimersByTime(1)
  expect(useAlertsStore.getState().error).toBeNull()
})

test('a toast from the bus shows for the usual time, until nobody listens', () => {
  const end = followAlertTopics()
  publish('alertWarning', { message: 'careful' })
  expect(useAlertsStore.getState().warning).toBe('careful')
  vi.advanceTimersByTime(5000)
  expect(useAlertsStore.getState().warning).toBeNull()
  end()
  publish('alertWarning', { message: 'careful' })
  expect(useAlertsStore.getState().warning).toBeNull()
})

test('a banner that replaces another keeps its place, and is due only when it says so itself', () => {
  addBanner({ id: 'a', title: 'A' }, 1000)
  addBanner({ id: 'b', title: 'B' }, 1000)
  addBanner({ id: 'a', title: 'A again' })
  expect(titles()).toEqual(['A again', 'B'])
  vi.advanceTimersByTime(1000)
  expect(titles()).toEqual(['A again'])
  removeBanner('nobody')
  removeBanner('a')
  expect(titles()).toEqual([])
})
