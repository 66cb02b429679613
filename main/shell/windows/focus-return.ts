import type { BrowserWindow } from 'electron'

interface OwnWindows {
  readonly panelWindow: BrowserWindow | null
  readonly mainWindow: BrowserWindow | null
}

const hasFocus = (window: BrowserWindow | null): window is BrowserWindow =>
  window !== null && !window.isDestroyed() && window.isFocused()

/** Gives the keyboard back to the program below. The window stays where it is, and so does what it shows. */
export const returnFocusToProgram = ({ panelWindow, mainWindow }: OwnWindows): void => {
  for (const window of [panelWindow, mainWindow]) if (hasFocus(window)) window.blur()
}
