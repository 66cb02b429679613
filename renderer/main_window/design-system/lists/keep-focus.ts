import type { MouseEvent } from 'react'

/** So long a press may take until its list shows what has changed. */
const CHANGES_MS = 3000

/** Whatever knows a better place for the keyboard takes it first. */
const SETTLE_MS = 150

const controls = ':is(a[href], button, input, select, textarea):not(:disabled, [tabindex="-1"])'

interface Place {
  readonly parent: Element
  readonly next: Element | null
  readonly previous: Element | null
}

/** Where an element stands, and where each that it stands in does. */
const placesOf = (element: Element): readonly Place[] => {
  const { parentElement: parent, nextElementSibling: next, previousElementSibling: previous } = element
  return parent ? [{ parent, next, previous }, ...placesOf(parent)] : []
}

const controlsIn = (element: Element) =>
  [element, ...element.querySelectorAll('*')].filter((one): one is HTMLElement => one.matches(controls))

/** What now stands nearest to the place of something that is gone, after it if possible. */
const nearest = (places: readonly Place[]): HTMLElement | undefined => {
  for (const { parent, next, previous } of places) {
    if (!parent.isConnected) continue
    for (let after = next; after?.parentElement === parent; after = after.nextElementSibling) {
      const [control] = controlsIn(after)
      if (control) return control
    }
    for (let before = previous; before?.parentElement === parent; before = before.previousElementSibling) {
      const control = controlsIn(before).at(-1)
      if (control) return control
    }
  }
  return undefined
}

let stop = () => {}

/**
 * For each press in a list: has the keyboard go on beside an entry that leaves the list with it, such as one whose star
 * is taken away among the favourites. It would begin anew at the top of the window otherwise.
 */
export const keepFocusBeside = ({ target }: MouseEvent): void => {
  stop()
  if (!(target instanceof HTMLElement) || target !== document.activeElement) return
  const places = placesOf(target)
  const page = window.location.hash
  const changes = new MutationObserver(() => {
    if (target.isConnected) return
    stop()
    setTimeout(() => {
      const isLost = document.activeElement === document.body && window.location.hash === page
      if (isLost) nearest(places)?.focus()
    }, SETTLE_MS)
  })
  changes.observe(document.body, { childList: true, subtree: true })
  const timer = setTimeout(() => stop(), CHANGES_MS)
  stop = () => {
    changes.disconnect()
    clearTimeout(timer)
  }
}
