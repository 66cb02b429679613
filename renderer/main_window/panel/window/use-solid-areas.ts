import { type RefObject, useLayoutEffect } from 'react'
import { SECOND_PRESS_MS, SECOND_PRESS_PX } from '#renderer/design-system/hooks'
import { sendFromRenderer } from '#renderer/messaging'
import type { PageArea } from '#shared/ipc'
import { together } from '#shared/lib'

/** Where something that is in motion comes to rest. */
const rests = ['resize', 'transitionend', 'animationend'] as const

/** What is only read out is one point large. */
const isSeen = ({ width, height }: PageArea) => width > 1 && height > 1

/** The element's area, or those of what it holds when it has no size itself. */
const areasOf = (element: Element): PageArea[] => {
  const { x, y, width, height } = element.getBoundingClientRect()
  return width > 0 && height > 0 ? [{ x, y, width, height }] : [...element.children].flatMap(areasOf)
}

/** Menus, hints and messages are drawn beside the page's own root. */
const FLOATING = 'body > :not(#root)'

const holds = (outer: PageArea, inner: PageArea): boolean =>
  outer.x <= inner.x &&
  outer.y <= inner.y &&
  outer.x + outer.width >= inner.x + inner.width &&
  outer.y + outer.height >= inner.y + inner.height

/** Where another press would be the second one of the same hand. */
const aroundPress = ({ clientX, clientY }: PointerEvent): PageArea => ({
  x: clientX - SECOND_PRESS_PX,
  y: clientY - SECOND_PRESS_PX,
  width: 2 * SECOND_PRESS_PX,
  height: 2 * SECOND_PRESS_PX,
})

/**
 * Tells where the page shows something, whenever that changes: there the window takes the pointer, and elsewhere the
 * programs below do. While something floats above the panel, all of the window takes it. The place of a press that has
 * closed something takes it a moment longer, so that no program below gets the second press of a hand that trembles.
 */
export const useSolidAreas = (panel: RefObject<HTMLElement | null>, isWhole = false): void =>
  useLayoutEffect(() => {
    let told = ''
    let frame = 0
    let pressed: readonly PageArea[] = []
    let rest: ReturnType<typeof setTimeout> | undefined
    const tell = (areas: readonly PageArea[]) => {
      const text = JSON.stringify(areas)
      if (text !== told) sendFromRenderer('panel-solid-areas', areas)
      told = text
    }
    const look = () => {
      frame = 0
      if (isWhole) return tell([{ x: 0, y: 0, width: window.innerWidth, height: window.innerHeight }])
      const elements = [...(panel.current ? [panel.current] : []), ...document.querySelectorAll(FLOATING)]
      const seen = elements.flatMap(areasOf).filter(isSeen)
      tell([...seen, ...pressed.filter((place) => !seen.some((area) => holds(area, place)))])
    }
    const lookSoon = () => {
      frame ||= requestAnimationFrame(look)
    }
    const notePress = (event: PointerEvent) => {
      pressed = [aroundPress(event)]
      clearTimeout(rest)
      rest = setTimeout(() => {
        pressed = []
        lookSoon()
      }, SECOND_PRESS_MS)
    }
    look()
    const sizes = new ResizeObserver(lookSoon)
    if (panel.current) sizes.observe(panel.current)
    const changes = new MutationObserver(lookSoon)
    const looks = ['style', 'class', 'hidden']
    changes.observe(document.body, { subtree: true, childList: true, attributeFilter: looks })
    for (const event of rests) window.addEventListener(event, lookSoon)
    window.addEventListener('pointerdown', notePress, true)
    return together(
      () => clearTimeout(rest),
      () => window.removeEventListener('pointerdown', notePress, true),
      () => cancelAnimationFrame(frame),
      () => sizes.disconnect(),
      () => changes.disconnect(),
      ...rests.map((event) => () => window.removeEventListener(event, lookSoon)),
    )
  }, [panel, isWhole])
