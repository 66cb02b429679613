/**
 * Runs in the gallery's page: finds texts that are cut off, leave the box that they stand in, or lie on one
 * another. A text that ends in "…" was meant to.
 */
export const findCrowdedTexts = (): string[] => {
  const problems = new Set<string>()
  const slack = 2

  const isSeen = (color: string) => !/^(transparent|rgba\(.*, 0\))$/.test(color)
  const hasOwnGround = ({ backgroundColor, borderTopWidth, borderTopColor }: CSSStyleDeclaration) =>
    isSeen(backgroundColor) || (borderTopWidth !== '0px' && isSeen(borderTopColor))
  const scrolls = (overflow: string) => overflow === 'auto' || overflow === 'scroll'
  const staysInPlace = ({ position }: CSSStyleDeclaration) => position === 'sticky' || position === 'fixed'

  for (const example of document.querySelectorAll('[data-example]')) {
    const tell = (problem: string) => problems.add(`${example.getAttribute('data-example')}: ${problem}`)
    /** Lines of text, each with the layer that holds still while others scroll under it. */
    const lines: { text: Text; rect: DOMRect; layer?: Element }[] = []

    /** True when the line can be seen without scrolling. */
    const checkBoxes = (text: Text, rect: DOMRect): boolean => {
      const words = `“${text.data.trim().slice(0, 40)}”`
      let isChecked = false
      for (let box = text.parentElement; box && box !== example.parentElement; box = box.parentElement) {
        const style = getComputedStyle(box)
        const edge = box.getBoundingClientRect()
        const isTooWide = rect.right > edge.right + slack || rect.left < edge.left - slack
        const isTooHigh = rect.bottom > edge.bottom + slack || rect.top < edge.top - slack
        if ((isTooWide && scrolls(style.overflowX)) || (isTooHigh && scrolls(style.overflowY))) return false
        // Its end is "…", as was meant.
        if (style.textOverflow === 'ellipsis' && style.overflowX !== 'visible') isChecked = true
        const clips = style.overflowX !== 'visible' && style.display !== 'inline'
        if (isChecked || !(clips || hasOwnGround(style) || box === example)) continue
        if (isTooWide) tell(`${words} is too wide`)
        if (isTooHigh) tell(`${words} is too high`)
        isChecked = true
      }
      return true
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
      for (const rect of range.getClientRects())
        if (rect.width > 0 && checkBoxes(text, rect)) lines.push({ text, rect, layer: layerOf(text) })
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
