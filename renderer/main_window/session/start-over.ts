import { invokeFromRenderer } from '#renderer/messaging'
import { withTimeout } from '#shared/lib'
import { takeCamera } from './visitor-senses.ts'

/** Nobody waits longer for the landing page. */
const ERASE_MS = 2000

let isLeaving = false

const leave = async (): Promise<void> => {
  // The browser clears session storage along with the rest, and the next page finds there what it has to tell.
  const told = Object.entries(sessionStorage)
  const keepCamera = takeCamera()
  await withTimeout(invokeFromRenderer('session-erase-storage'), ERASE_MS).catch((error: unknown) => {
    console.error('What the browser has stored could not be erased:', error)
  })
  for (const [key, text] of told) sessionStorage.setItem(key, text)
  keepCamera()
  window.location.reload()
}

/**
 * Loads the window anew at a route after a session has ended: nothing of that survives in memory or in the browser's
 * files, nor can an answer that was still on its way bring something of it back.
 */
export const startOver = (route: string): void => {
  // Not over the router, which would show that page for a moment before.
  window.history.replaceState(null, '', `#${route}`)
  // Several parts of a window notice the end of the same session.
  if (isLeaving) return
  isLeaving = true
  void leave().finally(() => {
    isLeaving = false
  })
}
