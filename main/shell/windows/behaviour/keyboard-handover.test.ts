import type { BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { publish } from '#shared/events/main'
import { KeyboardHandover } from './keyboard-handover.ts'

const [TASKBAR, PANEL, MAIN, WRITER, TABLE] = [1, 2, 3, 4, 5]

/** A screen on which the taskbar lies below our panel, as Windows has it. */
const playWindows = async (isTold = false) => {
  let front = WRITER
  let mayTake = false
  const closed = new Set<number>()
  const system = {
    workingWindow: () => (front === TASKBAR ? 0 : front),
    returnToWindow: (window: number) => {
      if (closed.has(window)) return false
      front = window
      return true
    },
    claimFront: () => {
      mayTake = true
    },
  }
  const keyboard = new KeyboardHandover(async () => system)
  const open = (id: number) => {
    const window = {
      isFocused: () => front === id,
      focus: () => {
        if (mayTake) front = id
      },
      blur: () => {
        front = TASKBAR
      },
    }
    keyboard.serve(window as BrowserWindow)
    return window
  }
  const [panel, main] = [open(PANEL), open(MAIN)]
  await vi.advanceTimersByTimeAsync(0)
  const goTo = (...windows: number[]) => {
    for (const window of windows) {
      front = window
      if (isTold) publish('accessibilityViewChange', { element: { name: '', appName: '', processId: 1 } })
      else vi.advanceTimersByTime(100)
    }
  }
  return { panel, main, goTo, closed, inFront: () => front }
}

test.each([
  ['that is asked for', false],
  ['that the worker for other programs tells', true],
])('the keyboard goes back to the window %s, past what lies below ours', async (_, isTold) => {
  vi.useFakeTimers()
  const { panel, main, goTo, closed, inFront } = await playWindows(isTold)
  if (isTold) publish('accessibilityFollows', { isFollowing: true })
  expect(vi.getTimerCount(), 'While nothing happens the processor rests').toBe(isTold ? 0 : 1)
  goTo(TABLE, WRITER, TASKBAR, PANEL)
  panel.blur()
  expect(inFront()).toBe(WRITER)

  // From one of ours to the next, and on to the program before both.
  goTo(MAIN, PANEL)
  panel.blur()
  expect(inFront()).toBe(MAIN)
  main.blur()
  expect(inFront()).toBe(WRITER)

  goTo(PANEL)
  closed.add(WRITER)
  panel.blur()
  expect(inFront()).toBe(TABLE)
  vi.useRealTimers()
})

test('a window that is called by voice comes forward from behind other programs', async () => {
  vi.useFakeTimers()
  const { main, inFront } = await playWindows()
  main.focus()
  expect(inFront()).toBe(MAIN)
  main.blur()
  expect(inFront()).toBe(WRITER)
  vi.useRealTimers()
})
