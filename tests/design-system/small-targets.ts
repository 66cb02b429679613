/**
 * Runs in the page: finds what can be pressed and answers on less than 40 px of height, too little for a pointer
 * that is steered by head or eyes. Links within a text are as high as their line.
 */
export const findSmallTargets = (parts: string): string[] => {
  /** Fields are lower by their frame's lines. */
  const LEAST = 38
  const pressed =
    'button, a[href], summary, select, textarea, input, [role=tab], [role=menuitem], [role=option]'

  /** Its own height, and what an unseen layer over it adds. */
  const heightOf = (element: Element) => {
    const { height } = element.getBoundingClientRect()
    const layer = getComputedStyle(element, '::after')
    return layer.position === 'absolute' ? Math.max(height, Number.parseFloat(layer.height) || 0) : height
  }
  const problems = new Set<string>()
  for (const element of document.querySelectorAll(`:is(${parts}) :is(${pressed})`)) {
    if (!element.checkVisibility({ opacityProperty: true }) || element.closest('p, pre, [aria-hidden]'))
      continue
    const label = element instanceof HTMLInputElement ? element.closest('label') : null
    const height = Math.max(heightOf(element), label ? heightOf(label) : 0)
    if (height >= LEAST) continue
    const example = element.closest('[data-example]')?.getAttribute('data-example')
    const name = element.getAttribute('aria-label') ?? element.textContent
    problems.add(`${example}: “${name?.trim().slice(0, 40)}” is ${Math.round(height)} px high`)
  }
  return [...problems]
}
