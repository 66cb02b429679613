import type { webContents } from 'electron'
import { withTimeout } from '#shared/lib'

const ANSWER_TIMEOUT_MS = 500

/** Runs in the page. Some web pages have their fields in a frame or a component, which counts as focused, too. */
const isEditableScript = `(() => {
  const inside = ({ shadowRoot, contentDocument }) => (shadowRoot ?? contentDocument)?.activeElement
  let element = document.activeElement
  for (let next = element; next; next = inside(next)) element = next
  if (!element || element.isContentEditable) return element !== null
  if (element.disabled || element.readOnly) return false
  const types = ['text', 'search', 'email', 'url', 'tel', 'password', 'number']
  return element.matches('textarea') || (element.matches('input') && types.includes(element.type))
})()`

/**
 * Whether the element that has the focus in our own window takes text, also in a web page of the in-app browser;
 * null when none of them has it.
 */
export const isNorvantaFocusEditable = async (
  pages: Pick<typeof webContents, 'getFocusedWebContents'>,
): Promise<boolean | null> => {
  const page = pages.getFocusedWebContents()
  if (!page || page.isDestroyed()) return null
  // The page itself would answer only once it has loaded, which some never have.
  const answer = page.mainFrame.executeJavaScript(isEditableScript)
  return (await withTimeout(answer, ANSWER_TIMEOUT_MS).catch(() => false)) === true
}
