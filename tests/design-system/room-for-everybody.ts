import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { findBarriers } from './barriers.ts'
import { findCrowdedTexts } from './crowded-texts.ts'
import { findMisnamed } from './misnamed.ts'

const settling = { interval: 300 }

/**
 * Checks that everybody can read and use a part of a window, also by saying what stands there: in light and
 * dark, in the colours that people have their system force on every program, and also when the window is zoomed
 * in to 1.5 and holds less.
 */
export const expectRoomForEverybody = async (window: Page, part = 'body'): Promise<void> => {
  await expect.poll(() => findMisnamed(window, part), settling).toEqual([])
  const size = await window.evaluate(() => ({ width: innerWidth, height: innerHeight }))
  for (const colorScheme of ['light', 'dark'] as const) {
    await window.emulateMedia({ colorScheme })
    await expect.poll(() => findBarriers(window, part), settling).toEqual([])
    await expect.poll(() => window.evaluate(findCrowdedTexts, part), settling).toEqual([])
  }
  await window.emulateMedia({ forcedColors: 'active' })
  await expect.poll(() => findBarriers(window, part), settling).toEqual([])
  await window.emulateMedia({ forcedColors: 'none' })
  await window.setViewportSize({ width: Math.round(size.width / 1.5), height: Math.round(size.height / 1.5) })
  await expect.poll(() => window.evaluate(findCrowdedTexts, part), settling).toEqual([])
  await window.setViewportSize(size)
}
