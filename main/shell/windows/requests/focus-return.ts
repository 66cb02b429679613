import type { App, BrowserWindow } from 'electron'
import type { BrowserStripWindow, MainWindow, PanelWindow } from '#main/shell/ipc'
import { type Clock, systemClock, wait } from '#shared/lib'
import { hasFocus } from '../behaviour/window-pages.ts'

interface OwnWindows {
  readonly panelWindow: PanelWindow | null
  readonly mainWindow: MainWindow | null
}

interface GivingWindows extends OwnWindows {
  /** Only where the assistant acts. People work in the browser as in any program, and what they do belongs there. */
  readonly browserWindow?: BrowserStripWindow | null
}

/** How long a program may take to come to the front before it is called by its name. */
const CHANGE_TIMEOUT_MS = 500

/** A busy system moves the keyboard long after it was asked to. */
const PATIENCE_MS = 5000
const LOOK_INTERVAL_MS = 30

/** A press on one of our windows may be heard of before the system has moved the keyboard there. */
const LATE_FOCUS_MS = 90

const letGo = (window: BrowserWindow): Promise<void> =>
  new Promise((resolve) => {
    const settle = () => {
      clearTimeout(timer)
      window.off('blur', settle)
      resolve()
    }
    const timer = setTimeout(settle, CHANGE_TIMEOUT_MS)
    window.on('blur', settle)
    window.blur()
  })

/** Settles once the press that somebody has just made in one of our windows has moved the keyboard, if it does. */
export const pressSettled = ({ panelWindow, mainWindow }: OwnWindows): Promise<void> =>
  new Promise((resolve) => {
    const windows = [panelWindow, mainWindow]
    if (windows.some(hasFocus)) return resolve()
    const settle = () => {
      clearTimeout(timer)
      for (const window of windows) window?.off('focus', settle)
      resolve()
    }
    const timer = setTimeout(settle, LATE_FOCUS_MS)
    for (const window of windows) window?.on('focus', settle)
  })

/** On a busy system a window hears late that it has the keyboard, which another one of ours has lost. */
const HANDOVER_MS = 500

/** Tells for a window of ours from which other one it got the keyboard; null when the person came from a program. */
export const followHandovers = (
  app: Pick<App, 'on'>,
  clock: Clock = systemClock,
): ((window: object) => object | null) => {
  const formerOf = new WeakMap<object, object>()
  let lost: { readonly window: object; readonly at: number } | null = null
  app.on('browser-window-blur', (_event, window) => {
    lost = { window, at: clock.now() }
  })
  app.on('browser-window-focus', (_event, window) => {
    if (lost && lost.window !== window && clock.now() - lost.at < HANDOVER_MS)
      formerOf.set(window, lost.window)
    else formerOf.delete(window)
  })
  return (window) => formerOf.get(window) ?? null
}

/**
 * Gives the keyboard back to a text in the main window, if the person came to the panel from there. False when they
 * came from elsewhere, or write nothing there.
 */
export const returnFocusToOwnText = async (
  { panelWindow, mainWindow }: OwnWindows,
  formerOf: (window: object) => object | null,
  takesText: (window: BrowserWindow) => Promise<boolean>,
): Promise<boolean> => {
  if (!panelWindow || !mainWindow || !hasFocus(panelWindow) || formerOf(panelWindow) !== mainWindow)
    return false
  if (!(await takesText(mainWindow))) return false
  mainWindow.focus()
  await pressSettled({ panelWindow: null, mainWindow })
  return hasFocus(mainWindow)
}

/**
 * Gives the keyboard back to the program below. Our windows stay where they are, and so does what they
 * show. Where the system leaves the keyboard with us, the program is brought forward by its name. True once
 * none of our windows would get a key that is pressed now.
 */
export const returnFocusToProgram = async (
  { panelWindow, mainWindow, browserWindow = null }: GivingWindows,
  focusProgram?: () => Promise<unknown>,
): Promise<boolean> => {
  const own = [panelWindow, mainWindow, browserWindow]
  const asked = new Set<BrowserWindow>()
  const askOnce = async () => {
    // The window below may be another one of ours.
    for (let window = own.find(hasFocus); window && !asked.has(window); window = own.find(hasFocus)) {
      asked.add(window)
      await letGo(window)
    }
  }
  await askOnce()
  if (own.some(hasFocus)) await focusProgram?.()
  const end = systemClock.now() + PATIENCE_MS
  while (own.some(hasFocus) && systemClock.now() < end) {
    await wait(systemClock, LOOK_INTERVAL_MS)
    await askOnce()
  }
  return !own.some(hasFocus)
}
