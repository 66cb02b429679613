import type { BrowserWindow } from 'electron'
import { withTimeout } from '#shared/lib'

const ANSWER_TIMEOUT_MS = 500

/** Runs in the page. */
const isEditableScript = `(() => {
  const element = document.activeElement
  if (!element || element === document.body) return false
  if (element.isContentEditable) return true
  if (element.disabled || element.readOnly) return false
  if (element instanceof HTMLTextAreaElement) return true
  const types = ['', 'text', 'search', 'email', 'url', 'tel', 'password', 'number']
  return element instanceof HTMLInputElement && types.includes(element.type)
})()`

/** Whether the element that has the focus in our own window takes text; null when none of them has it. */
export const isNorvantaFocusEditable = async (
  windows: Pick<typeof BrowserWindow, 'getFocusedWindow'>,
): Promise<boolean | null> => {
  const window = windows.getFocusedWindow()
  if (!window || window.isDestroyed()) return null
  const answer = window.webContents.executeJavaScript(isEditableScript)
  return (await withTimeout(answer, ANSWER_TIMEOUT_MS).catch(() => false)) === true
}
