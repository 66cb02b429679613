/** The text field whose offers people go through, whether they have come to one yet, and the one that they left last. */
let gone: { readonly field: HTMLElement; hasBegun: boolean; left?: string | null } | null = null

/** The offer on which people are. Some fields open with one that is chosen already. */
const offerIn = (field: HTMLElement) => field.getAttribute('aria-activedescendant')

const arrowDown = (field: HTMLElement): void => {
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true, cancelable: true }))
}

/** Shows what a text field offers. False when it offers nothing, or people are on one of the offers, which is chosen then. */
export const openSuggestions = (target: HTMLElement): boolean => {
  const isOnOffer = offerIn(target) !== null
  if (!target.matches('input[role=combobox]') || (isOnOffer && gone?.field === target)) return false
  gone = { field: target, hasBegun: target.getAttribute('aria-expanded') === 'true' }
  if (!isOnOffer) arrowDown(target)
  return true
}

/** Goes on to the next offer. False behind the last one, where the keyboard leaves the field and nothing has changed. */
export const passSuggestions = (target: HTMLElement): boolean => {
  const offer = offerIn(target)
  // Some lists end behind their last offer, and others stay on it.
  const isOver = gone?.hasBegun && (offer === null || offer === gone.left)
  if (!gone || gone.field !== target || isOver || target.getAttribute('aria-expanded') !== 'true') {
    gone = null
    return false
  }
  gone.hasBegun = true
  gone.left = offer
  arrowDown(target)
  return true
}
