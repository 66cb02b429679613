import type { BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { KeyboardHandover } from './keyboard-handover.ts'

const [TASKBAR, PANEL, MAIN, WRITER, TABLE] = [1, 2, 3, 4, 5]

/** A screen on which the taskbar lies below our panel, as Windows has it. */
const playWindows = async () => {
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
      vi.advanceTimersByTime(100)
    }
  }
  return { panel, main, goTo, closed, inFront: () => front }
}

test('the keyboard goes back to the window that the person was in, past what lies below ours', async () => {
  vi.useFakeTimers()
  const { panel, main, goTo, closed, inFront } = await playWindows()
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
