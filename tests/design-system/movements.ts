import type { Page } from 'playwright-core'

/** Runs in the page: notes from now on what moves or changes its size. */
const noteMovements = () => {
  const noted = new Set<string>()
  const isMovement =
    /^(transform|translate|rotate|scale|offset(?!$)|inset|top|right|bottom|left|margin|padding|.*width|.*height|flex|gap|font|lineHeight)/i
  const look = (where: Element) => {
    for (const { effect } of where.getAnimations({ subtree: true })) {
      if (!(effect instanceof KeyframeEffect) || !effect.target) continue
      // Progress rings turn on: one that stood still would say that nothing goes on.
      if (effect.target instanceof SVGSVGElement && effect.getTiming().iterations === Infinity) continue
      const frames: ComputedKeyframe[] = effect.getKeyframes()
      for (const name of Object.keys(frames[0] ?? {}))
        if (isMovement.test(name) && new Set(frames.map((frame) => frame[name])).size > 1)
          noted.add(`${name} of ${(effect.target.cloneNode() as Element).outerHTML}`)
    }
  }
  for (const name of ['animationstart', 'transitionrun'])
    document.addEventListener(name, ({ target }) => target instanceof Element && look(target), true)
  const { animate } = Element.prototype
  Element.prototype.animate = function (...frames) {
    const animation = animate.apply(this, frames)
    look(this)
    return animation
  }
  Object.assign(window, { noted })
}

/** Asks for less motion, and gives a way to learn what moved all the same since the page was loaded. */
export const reduceMotion = async (page: Page): Promise<() => Promise<string[]>> => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.addInitScript(noteMovements)
  await page.evaluate(noteMovements)
  return () => page.evaluate('[...noted]')
}
