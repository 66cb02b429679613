import type { WebContents } from 'electron'
import { withTimeout } from '#shared/lib'

/** Any number but those of the page itself and of the framework. */
const OWN_WORLD = 1000
/** A page that is busy with itself for longer may be so for ever. */
const SCRIPT_LIMIT_MS = 10_000

const NO_ANSWER = 'The page does not respond.'

/** Whether a page failed to do something since it is busy with itself. */
export const isLate = (error: unknown): boolean =>
  error instanceof Error && ['timeout', NO_ANSWER].includes(error.message)

/** Gives the page's answer, or fails when that takes too long. */
export const answered = <Value>(value: Promise<Value>): Promise<Value> =>
  withTimeout(value, SCRIPT_LIMIT_MS).catch((error: unknown) => {
    throw isLate(error) ? new Error(NO_ANSWER) : error
  })

/**
 * Gives the value of a script. What it does counts as done by the person only when that is wanted: the page may then
 * open tabs and offer files.
 */
export const evaluateIn = async (contents: WebContents, code: string, isDeed = false): Promise<unknown> => {
  let leave = () => {}
  // The framework never answers for a page that has gone.
  const left = new Promise<never>((_, reject) => {
    leave = () => reject(new Error('The page has gone.'))
  })
  contents.once('did-navigate', leave)
  contents.once('destroyed', leave)
  try {
    // It would also hold a script back until everything has loaded, which some pages never have.
    const value = contents.isLoadingMainFrame()
      ? contents.mainFrame.executeJavaScript(code, isDeed)
      : contents.executeJavaScriptInIsolatedWorld(OWN_WORLD, [{ code }], isDeed)
    return await answered(Promise.race([value, left]))
  } finally {
    contents.off('did-navigate', leave)
    contents.off('destroyed', leave)
  }
}
