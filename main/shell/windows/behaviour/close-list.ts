import type { BrowserWindow } from 'electron'

/** Runs in the page. What opens beside its button hides all else from those who press things by their names. */
const closeScript = `(() => {
  const open = [...document.querySelectorAll('[data-placement]:not([role=tooltip])')].at(-1)
  open?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
  return open !== undefined
})()`

/** Closes the list, menu or the like that was opened last in the window. False when there is none. */
export const closeList = async (window: BrowserWindow | undefined): Promise<boolean> =>
  (await window?.webContents.executeJavaScript(closeScript)) === true
