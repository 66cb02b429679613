import { type RefObject, useLayoutEffect } from 'react'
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

/**
 * Tells where the page shows something, whenever that changes: there the window takes the pointer, and elsewhere the
 * programs below do. While something floats above the panel, all of the window takes it.
 */
export const useSolidAreas = (panel: RefObject<HTMLElement | null>, isWhole = false): void =>
  useLayoutEffect(() => {
    let told = ''
    let frame = 0
    const tell = (areas: readonly PageArea[]) => {
      const text = JSON.stringify(areas)
      if (text !== told) sendFromRenderer('panel-solid-areas', areas)
      told = text
    }
    const look = () => {
      frame = 0
      if (isWhole) return tell([{ x: 0, y: 0, width: window.innerWidth, height: window.innerHeight }])
      const seen = [...(panel.current ? [panel.current] : []), ...document.querySelectorAll(FLOATING)]
      tell(seen.flatMap(areasOf).filter(isSeen))
    }
    const lookSoon = () => {
      frame ||= requestAnimationFrame(look)
    }
    look()
    const sizes = new ResizeObserver(lookSoon)
    if (panel.current) sizes.observe(panel.current)
    const changes = new MutationObserver(lookSoon)
    const looks = ['style', 'class', 'hidden']
    changes.observe(document.body, { subtree: true, childList: true, attributeFilter: looks })
    for (const event of rests) window.addEventListener(event, lookSoon)
    return together(
      () => cancelAnimationFrame(frame),
      () => sizes.disconnect(),
      () => changes.disconnect(),
      ...rests.map((event) => () => window.removeEventListener(event, lookSoon)),
    )
  }, [panel, isWhole])
