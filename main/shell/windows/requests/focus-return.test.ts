import { EventEmitter } from 'node:events'
import type { App, BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import { followHandovers, pressSettled, returnFocusToOwnText, returnFocusToProgram } from './focus-return.ts'

/** Windows that hand the keyboard on to one another as a system does: to the one that had it before. */
const stack = (...names: string[]) => {
  const order = [...names]
  const windows = new Map<string, EventEmitter>()
  const window = (name: string, delayMs = 0) => {
    const lose = () => {
      order.push(...order.splice(0, 1))
      one.emit('blur')
    }
    const blur = vi.fn(() => {
      if (delayMs === 0) queueMicrotask(lose)
      else if (delayMs < Infinity) setTimeout(lose, delayMs)
    })
    const one = Object.assign(new EventEmitter(), {
      isDestroyed: () => false,
      isFocused: () => order[0] === name,
      blur,
    })
    windows.set(name, one)
    return one as unknown as BrowserWindow
  }
  const bringForward = (name: string) => {
    order.unshift(name)
    windows.get(name)?.emit('focus')
  }
  return { window, bringForward, inFront: () => order[0] }
}

test('the keyboard goes past all windows of ours to the program of the person', async () => {
  const { window, inFront } = stack('panel', 'browser', 'main', 'writer')
  const own = {
    panelWindow: window('panel'),
    mainWindow: window('main'),
    browserWindow: window('browser'),
  }
  expect(await returnFocusToProgram(own)).toBe(true)
  expect(inFront()).toBe('writer')
})

test('a window that gets the keyboard only after it was pressed gives it back, too', async () => {
  const { window, bringForward, inFront } = stack('writer', 'panel')
  const own = { panelWindow: window('panel'), mainWindow: null }
  const returned = pressSettled(own).then(() => returnFocusToProgram(own))
  setTimeout(() => bringForward('panel'), 20)
  expect([await returned, inFront()]).toEqual([true, 'writer'])
})

test('whoever comes from a text in the main window gets the keyboard back there, and nobody else', async () => {
  const goBack = async (takesText: boolean, pauseMs: number) => {
    const app = new EventEmitter()
    const clock = new FakeClock()
    const formerOf = followHandovers(app as unknown as App, clock)
    const { window, bringForward, inFront } = stack('main', 'writer')
    const own = { panelWindow: window('panel'), mainWindow: window('main') }
    Object.assign(own.mainWindow, { focus: () => bringForward('main') })
    app.emit('browser-window-blur', {}, own.mainWindow)
    await clock.pass(pauseMs)
    bringForward('panel')
    app.emit('browser-window-focus', {}, own.panelWindow)
    return [await returnFocusToOwnText(own, formerOf, async () => takesText), inFront()]
  }
  expect(await goBack(true, 10)).toEqual([true, 'main'])
  expect(await goBack(true, 60_000), 'they have been in a program since').toEqual([false, 'panel'])
  expect(await goBack(false, 10), 'nothing is written there').toEqual([false, 'panel'])
})

test('where the system leaves the keyboard with us, the program is called by its name', async () => {
  vi.useFakeTimers()
  const { window, bringForward, inFront } = stack('panel', 'writer')
  const own = { panelWindow: window('panel', Infinity), mainWindow: null }
  const focusProgram = vi.fn(async () => void bringForward('writer'))
  const returned = returnFocusToProgram(own, focusProgram)
  await vi.runAllTimersAsync()
  expect([await returned, inFront()]).toEqual([true, 'writer'])

  bringForward('panel')
  const failed = returnFocusToProgram(own)
  await vi.runAllTimersAsync()
  expect(await failed).toBe(false)
  vi.useRealTimers()
})

test('a busy system has some seconds to move the keyboard, and is asked only once', async () => {
  vi.useFakeTimers()
  const { window, inFront } = stack('panel', 'main', 'writer')
  const own = { panelWindow: window('panel', 2000), mainWindow: window('main', 1000) }
  const returned = returnFocusToProgram(own, async () => false)
  await vi.runAllTimersAsync()
  expect([await returned, inFront()]).toEqual([true, 'writer'])
  for (const { blur } of Object.values(own)) expect(blur).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
