// @vitest-environment happy-dom
import { fireEvent } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeBridge } from '#renderer/testing'
import { actInProgram, followEnter } from './index.ts'

const giveKeyboard = vi.fn(() => true)
const press = vi.fn()
let end: () => void

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  Object.assign(window, { norvanta: new FakeBridge({ 'panel-blur': giveKeyboard }) })
  document.body.onkeydown = press
  end = followEnter()
})
afterEach(() => {
  end()
  vi.useRealTimers()
})

const hold = async (milliseconds: number) => {
  for (let held = 0; held < milliseconds; held += 100) {
    fireEvent.keyDown(document.body, { key: 'Enter', repeat: held > 0 })
    await vi.advanceTimersByTimeAsync(100)
  }
}

test.each([
  ['it is let go', () => fireEvent.keyUp(document.body, { key: 'Enter' })],
  ['another window has the keyboard', () => fireEvent.blur(window)],
  ['it repeats itself no more', () => vi.advanceTimersByTimeAsync(1100)],
])('a held Enter sends once, and goes on in no program: that gets the keyboard when %s', async (_, letGo) => {
  const act = vi.fn()
  fireEvent.keyDown(document.body, { key: 'Enter' })
  void actInProgram(act)
  await hold(3000)
  expect([press.mock.calls.length, giveKeyboard.mock.calls.length]).toEqual([2, 0])
  await letGo()
  await vi.advanceTimersByTimeAsync(0)
  expect([giveKeyboard.mock.calls.length, act.mock.calls.length]).toEqual([1, 1])
})
