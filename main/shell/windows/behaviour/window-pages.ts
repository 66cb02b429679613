import type { BrowserWindow } from 'electron'
import { createLogger } from '#main/node'
import { sendToRenderer } from '#main/shell/ipc'
import { ENTRY_URL } from '#main/shell/page'

const logger = createLogger('[WindowPages]:')

export const exists = <Window extends BrowserWindow>(window: Window | null): window is Window =>
  window !== null && !window.isDestroyed()

export const hasFocus = <Window extends BrowserWindow>(window: Window | null): window is Window =>
  exists(window) && window.isFocused()

/** Shows a route of our page in the window. */
export const loadRoute = (window: BrowserWindow, route: string): void => {
  window.loadURL(`${ENTRY_URL}#${route}`).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ERR_ABORTED') logger.error('A window could not show its page', error)
  })
}

/** Keeps the title that the window was created with, and tells it to the page for screen readers. */
export const keepTitle = (window: BrowserWindow): void => {
  const title = window.getTitle()
  window.on('page-title-updated', (event) => event.preventDefault())
  window.webContents.on('did-finish-load', () => sendToRenderer(window, 'shell-window-title', title))
}

/** Has the page open no window of its own: `open` decides what becomes of the address. */
export const handleNewWindows = (window: BrowserWindow, open: (url: string) => unknown): void =>
  window.webContents.setWindowOpenHandler(({ url }) => {
    open(url)
    return { action: 'deny' }
  })
