let typedInto: Element | null = null

/** Whether somebody writes already into the field that their first key has found by itself. */
export const isTypingEarly = (): boolean => document.activeElement === typedInto

/**
 * Whoever presses the keys for a new tab or for the address goes on at once, and may be faster than the message
 * that tells the strip what is wanted. What they write goes into this field then, where it would else be lost.
 */
export const catchEarlyKeys = (field: HTMLInputElement): (() => void) => {
  const follow = ({ key, ctrlKey, altKey, metaKey, isComposing }: KeyboardEvent) => {
    const isDone = !isComposing && (key === 'Enter' || key === 'Escape')
    // With Alt it is the key AltGr, which writes signs such as "@".
    if (isDone || metaKey || (ctrlKey && !altKey)) typedInto = null
    else if (document.activeElement === document.body && /^\S$/u.test(key)) {
      typedInto = field
      field.focus()
    }
  }
  window.addEventListener('keydown', follow)
  return () => window.removeEventListener('keydown', follow)
}
