import type { PaintedArea } from '../wire/helper.ts'

/** Things go on moving for a while after a change: menus open, panels grow. */
const MOTION_MS = 500
/** Some changes cause no event that could be heard here. */
const REST_MS = 250

const pictures = new Set(['svg', 'img', 'canvas', 'video', 'iframe', 'input', 'textarea'])
const nothing = 'rgba(0, 0, 0, 0)'

const hasText = (element: Element): boolean =>
  [...element.childNodes].some((node) => node.nodeType === Node.TEXT_NODE && node.nodeValue?.trim())

const hasGround = (style: CSSStyleDeclaration): boolean =>
  style.backgroundColor !== nothing || style.backgroundImage !== 'none'

/** Borders in motion and the like are drawn this way by elements that hold nothing. */
const hasDrawing = (element: Element): boolean =>
  element.childElementCount === 0 &&
  ['::before', '::after'].some((part) => {
    const style = getComputedStyle(element, part)
    return style.content !== 'none' && hasGround(style)
  })

const paints = (element: Element, style: CSSStyleDeclaration): boolean =>
  style.visibility === 'visible' &&
  (pictures.has(element.localName) || hasGround(style) || hasText(element) || hasDrawing(element))

const areaOf = (element: Element, style: CSSStyleDeclaration): PaintedArea => {
  const { x, y, width, height } = element.getBoundingClientRect()
  const radius = (text: string) => {
    const size = Number.parseFloat(text) || 0
    return Math.min(text.includes('%') ? (size / 100) * width : size, width / 2, height / 2)
  }
  const corners = [
    radius(style.borderTopLeftRadius),
    radius(style.borderTopRightRadius),
    radius(style.borderBottomRightRadius),
    radius(style.borderBottomLeftRadius),
  ] as const
  return { x, y, width, height, corners }
}

const isPlaced = (element: Element) => getComputedStyle(element).position === 'absolute'

/** What paints something covers what is in it, but for a badge at its edge. */
const paintedIn = (element: Element): PaintedArea[] => {
  const style = getComputedStyle(element)
  if (style.display === 'none' || style.opacity === '0') return []
  const children = [...element.children]
  return paints(element, style)
    ? [areaOf(element, style), ...children.filter(isPlaced).flatMap(paintedIn)]
    : children.flatMap(paintedIn)
}

const sizeOf = (areas: readonly PaintedArea[]): number =>
  areas.reduce((sum, { width, height }) => sum + width * height, 0)

const afterPainting = (act: () => void) => requestAnimationFrame(() => requestAnimationFrame(act))

/** Tells which parts of the page can be seen, whenever that changes. */
export const followPainted = (tell: (areas: PaintedArea[]) => void): void => {
  let told = ''
  let movesUntil = 0
  let isFollowing = false
  let size = 0
  let changes = 0
  let toldChange = 0
  const look = () => {
    const areas = document.body ? paintedIn(document.body) : []
    const text = JSON.stringify(areas)
    if (text === told) return
    told = text
    const change = ++changes
    const tellOnce = () => {
      // Something may have gone since, which is told at once.
      if (change > toldChange) tell(areas)
      toldChange = Math.max(toldChange, change)
    }
    const newSize = sizeOf(areas)
    // What is new has to be painted before it is uncovered, or the picture before it would show there.
    if (newSize > size) afterPainting(tellOnce)
    else tellOnce()
    size = newSize
  }
  const followMotion = () => {
    look()
    isFollowing = performance.now() < movesUntil
    if (isFollowing) requestAnimationFrame(followMotion)
  }
  const wake = () => {
    movesUntil = performance.now() + MOTION_MS
    if (!isFollowing) requestAnimationFrame(followMotion)
    isFollowing = true
  }
  const anything = { subtree: true, childList: true, attributes: true, characterData: true }
  new MutationObserver(wake).observe(document, anything)
  for (const event of ['input', 'resize', 'transitionrun', 'animationstart'])
    window.addEventListener(event, wake, true)
  setInterval(look, REST_MS)
  wake()
}
