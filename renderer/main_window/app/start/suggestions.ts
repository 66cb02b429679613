/** The text field whose offers people go through, and whether they have come to one yet. */
let gone: { readonly field: HTMLElement; hasBegun: boolean } | null = null

const arrowDown = (field: HTMLElement): void => {
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true, cancelable: true }))
}

/** Shows what a text field offers. False when it offers nothing, or people are on one of the offers, which is chosen then. */
export const openSuggestions = (target: HTMLElement): boolean => {
  if (!target.matches('input[role=combobox]:not([aria-activedescendant])')) return false
  gone = { field: target, hasBegun: target.getAttribute('aria-expanded') === 'true' }
  arrowDown(target)
  return true
}

/** Goes on to the next offer. False behind the last one, where the keyboard leaves the field and nothing has changed. */
export const passSuggestions = (target: HTMLElement): boolean => {
  const isOver = gone?.hasBegun && !target.hasAttribute('aria-activedescendant')
  if (!gone || gone.field !== target || isOver || target.getAttribute('aria-expanded') !== 'true') {
    gone = null
    return false
  }
  gone.hasBegun = true
  arrowDown(target)
  return true
}
