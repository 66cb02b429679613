/** Whatever people press. The sign or the words on it may change with each press. */
const PRESSED = 'button, a, [role]'

let latest: PointerEvent | undefined

/** The last press of the pointer; undefined where nobody follows them. */
export const latestPress = (): PointerEvent | undefined => latest

/**
 * The second press of a double click belongs to what the first one pressed. If that has gone, as a question does once
 * it is answered, something else lies there now, which nobody meant. Returns the function that ends it.
 */
export const followPresses = (): (() => void) => {
  let first: Element | null = null
  const follow = (event: MouseEvent) => {
    if (event.detail < 2) first = event.target instanceof Element ? event.target.closest(PRESSED) : null
    if (event.detail < 2 || !first || first.isConnected) return
    event.preventDefault()
    event.stopPropagation()
  }
  // Lists open with this one already, ahead of the others.
  const note = (event: PointerEvent) => {
    latest = event
  }
  const presses = ['mousedown', 'click'] as const
  window.addEventListener('pointerdown', note, true)
  for (const press of presses) window.addEventListener(press, follow, true)
  return () => {
    for (const press of presses) window.removeEventListener(press, follow, true)
    window.removeEventListener('pointerdown', note, true)
    latest = undefined
  }
}
