/** Whatever people press. The sign or the words on it may change with each press. */
const PRESSED = 'button, a, [role]'

let latest: PointerEvent | undefined
/** The first press of a double click, and what it was on. */
let first: { readonly pressed: Element | null; readonly timeStamp: number } | undefined

/** The last press of the pointer; undefined where nobody follows them. */
export const latestPress = (): PointerEvent | undefined => latest

/** So long the second press of a double click may take. */
const DOUBLE_CLICK_MS = 1000

/**
 * Whether a press is the second one of a double click that began on something else. On a Mac the first one may have gone
 * unseen: it only brings a window forward.
 */
export const beganElsewhere = (event: Pick<MouseEvent, 'detail' | 'timeStamp' | 'currentTarget'>): boolean =>
  event.detail > 1 &&
  first !== undefined &&
  first.pressed !== event.currentTarget &&
  event.timeStamp < first.timeStamp + DOUBLE_CLICK_MS

/**
 * The second press of a double click belongs to what the first one pressed. If that has gone, as a question does once
 * it is answered, something else lies there now, which nobody meant. Returns the function that ends it.
 */
export const followPresses = (): (() => void) => {
  const follow = (event: MouseEvent) => {
    const { detail, target, timeStamp } = event
    if (detail < 2) first = { pressed: target instanceof Element ? target.closest(PRESSED) : null, timeStamp }
    if (detail < 2 || !first?.pressed || first.pressed.isConnected) return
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
    first = undefined
  }
}
