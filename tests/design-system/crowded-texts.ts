/**
 * Runs in the page: finds texts in its parts that are cut off, leave the box that they stand in, or lie on one
 * another. A text that ends in "…" or fades away was meant to.
 */
export const findCrowdedTexts = (parts: string): string[] => {
  const problems = new Set<string>()
  const slack = 2

  const isSeen = (color: string) => !/^(transparent|rgba\(.*, 0\))$/.test(color)
  const hasOwnGround = ({ backgroundColor, borderTopWidth, borderTopColor }: CSSStyleDeclaration) =>
    isSeen(backgroundColor) || (borderTopWidth !== '0px' && isSeen(borderTopColor))
  const scrolls = (overflow: string) => overflow === 'auto' || overflow === 'scroll'
  const staysInPlace = ({ position }: CSSStyleDeclaration) => position === 'sticky' || position === 'fixed'

  for (const example of document.querySelectorAll(parts)) {
    const tell = (problem: string) =>
      problems.add(`${example.getAttribute('data-example') ?? parts}: ${problem}`)
    /** Lines of text, each with the layer that holds still while others scroll under it. */
    const lines: { text: Text; rect: DOMRect; layer?: Element }[] = []

    /** What can be seen of a line without scrolling. Tells when that is less than was meant. */
    const seenPart = (text: Text, line: DOMRect): DOMRect | undefined => {
      const words = `“${text.data.trim().slice(0, 40)}”`
      let { left, right, top, bottom } = line
      let isChecked = false
      for (let box = text.parentElement; box && box !== example.parentElement; box = box.parentElement) {
        const style = getComputedStyle(box)
        const edge = box.getBoundingClientRect()
        const isTooWide = right > edge.right + slack || left < edge.left - slack
        const isTooHigh = bottom > edge.bottom + slack || top < edge.top - slack
        if ((isTooWide && scrolls(style.overflowX)) || (isTooHigh && scrolls(style.overflowY))) return
        const clips = style.overflowX !== 'visible' && style.display !== 'inline'
        // Its end is "…" or fades away, as was meant.
        const isEndShown =
          style.textOverflow === 'ellipsis' || style.webkitLineClamp !== 'none' || style.maskImage !== 'none'
        if (clips && isEndShown) isChecked = true
        if (!isChecked && (clips || hasOwnGround(style) || box === example)) {
          if (isTooWide) tell(`${words} is too wide`)
          if (isTooHigh) tell(`${words} is too high`)
          isChecked = true
        }
        if (!clips) continue
        left = Math.max(left, edge.left)
        right = Math.min(right, edge.right)
        top = Math.max(top, edge.top)
        bottom = Math.min(bottom, edge.bottom)
        if (right <= left || bottom <= top) return
      }
      return new DOMRect(left, top, right - left, bottom - top)
    }

    const layerOf = (text: Text) => {
      for (let box = text.parentElement; box && box !== example; box = box.parentElement)
        if (staysInPlace(getComputedStyle(box))) return box
      return undefined
    }

    const walker = document.createTreeWalker(example, NodeFilter.SHOW_TEXT)
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const text = node as Text
      const parent = text.parentElement
      if (!parent || !text.data.trim() || !parent.checkVisibility({ opacityProperty: true })) continue
      // Texts for screen readers only
      if (getComputedStyle(parent).clipPath !== 'none') continue
      const range = document.createRange()
      range.selectNodeContents(text)
      for (const line of range.getClientRects()) {
        const rect = line.width > 0 ? seenPart(text, line) : undefined
        if (rect) lines.push({ text, rect, layer: layerOf(text) })
      }
    }

    for (const [index, one] of lines.entries())
      for (const other of lines.slice(index + 1)) {
        if (one.text === other.text || one.layer !== other.layer) continue
        const width = Math.min(one.rect.right, other.rect.right) - Math.max(one.rect.left, other.rect.left)
        const height = Math.min(one.rect.bottom, other.rect.bottom) - Math.max(one.rect.top, other.rect.top)
        // Line boxes may touch; letters may not.
        if (width > slack && height > Math.min(one.rect.height, other.rect.height) / 3)
          tell(`“${one.text.data.trim()}” lies on “${other.text.data.trim()}”`)
      }
  }
  return [...problems]
}
