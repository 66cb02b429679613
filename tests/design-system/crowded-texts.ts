/**
 * Runs in the gallery's page: finds texts that are cut off, leave the box that they stand in, or lie on one
 * another. A text that ends in "…" was meant to.
 */
export const findCrowdedTexts = (): string[] => {
  const problems = new Set<string>()
  const slack = 2

  const hasOwnGround = (element: Element) => {
    const { backgroundColor, borderTopWidth, borderTopColor } = getComputedStyle(element)
    const isSeen = (color: string) => !/^(transparent|rgba\(.*, 0\))$/.test(color)
    return isSeen(backgroundColor) || (borderTopWidth !== '0px' && isSeen(borderTopColor))
  }

  for (const example of document.querySelectorAll('[data-example]')) {
    const tell = (problem: string) => problems.add(`${example.getAttribute('data-example')}: ${problem}`)
    const lines: { text: Text; rect: DOMRect }[] = []
    const walker = document.createTreeWalker(example, NodeFilter.SHOW_TEXT)
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const text = node as Text
      const parent = text.parentElement
      if (!parent || !text.data.trim() || !parent.checkVisibility({ opacityProperty: true })) continue
      // Texts for screen readers only
      if (getComputedStyle(parent).clipPath !== 'none') continue
      const range = document.createRange()
      range.selectNodeContents(text)
      for (const rect of range.getClientRects()) if (rect.width > 0) lines.push({ text, rect })
    }

    for (const { text, rect } of lines) {
      const words = `“${text.data.trim().slice(0, 40)}”`
      for (let box = text.parentElement; box && box !== example.parentElement; box = box.parentElement) {
        const style = getComputedStyle(box)
        if (style.textOverflow === 'ellipsis' && style.overflowX !== 'visible') break
        const clips = style.overflowX !== 'visible' && style.display !== 'inline'
        if (!clips && !hasOwnGround(box) && box !== example) continue
        const edge = box.getBoundingClientRect()
        if (rect.right > edge.right + slack || rect.left < edge.left - slack) tell(`${words} is too wide`)
        if (rect.bottom > edge.bottom + slack || rect.top < edge.top - slack) tell(`${words} is too high`)
        break
      }
    }

    for (const [index, one] of lines.entries())
      for (const other of lines.slice(index + 1)) {
        if (one.text === other.text) continue
        const width = Math.min(one.rect.right, other.rect.right) - Math.max(one.rect.left, other.rect.left)
        const height = Math.min(one.rect.bottom, other.rect.bottom) - Math.max(one.rect.top, other.rect.top)
        // Line boxes may touch; letters may not.
        if (width > slack && height > Math.min(one.rect.height, other.rect.height) / 3)
          tell(`“${one.text.data.trim()}” lies on “${other.text.data.trim()}”`)
      }
  }
  return [...problems]
}
