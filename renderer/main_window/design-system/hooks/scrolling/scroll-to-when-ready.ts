import { askForElement } from './wanted-elements.ts'

interface RevealOptions {
  /** What is around the element may still be moving when it appears. */
  settleMs?: number
  block?: ScrollLogicalPosition
  /** Gets the focus in the element's place. */
  focusId?: string
  /** Frames to wait for it after the first. */
  maxAttempts?: number
  onReveal?(element: HTMLElement): void
}

/** Scrolls to an element as soon as it is on the page, and gives it the focus. */
export const scrollToWhenReady = (
  id: string,
  { settleMs = 0, block = 'start', focusId = id, maxAttempts = 60, onReveal }: RevealOptions = {},
): void => {
  const reveal = (element: HTMLElement) => {
    const isReduced = window.matchMedia('(prefers-reduced-motion: reduce)').matches
    element.scrollIntoView({ behavior: isReduced ? 'instant' : 'smooth', block })
    document.getElementById(focusId)?.focus({ preventScroll: true })
    onReveal?.(element)
  }
  const look = (retriesLeft: number) => {
    const element = document.getElementById(id)
    if (!element) {
      askForElement(id)
      if (retriesLeft > 0) requestAnimationFrame(() => look(retriesLeft - 1))
    } else if (settleMs > 0) setTimeout(() => reveal(element), settleMs)
    else reveal(element)
  }
  requestAnimationFrame(() => look(maxAttempts))
}
