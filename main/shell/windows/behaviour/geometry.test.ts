import { expect, test } from 'vitest'
import type { PanelPosition, ScreenPosition } from '#shared/settings'
import { boundsBesidePanel, dockedPanelBounds, overlayPosition } from './geometry.ts'

const plain = { x: 0, y: 0, width: 1920, height: 1040 }
/** A taskbar at the left and a bar at the top. */
const shifted = { x: 60, y: 25, width: 1860, height: 1055 }

test.each<[ScreenPosition, typeof plain, number, number]>([
  ['bottom-right', plain, 1520, 720],
  ['bottom-center', plain, 760, 720],
  ['right-center', plain, 1520, 360],
  ['top-left', plain, 0, 0],
  ['top-left', shifted, 60, 25],
  ['bottom-right', shifted, 1520, 760],
  ['left-center', shifted, 60, 393],
])('a feed at %s of %o stands at %i, %i', (position, workArea, windowX, windowY) => {
  expect(overlayPosition(position, 400, 320, workArea)).toEqual({ windowX, windowY })
})

test.each<[string, typeof plain, object]>([
  ['right', plain, { x: 1470, y: 0, width: 450, height: 1040 }],
  ['left', shifted, { x: 60, y: 25, width: 450, height: 1055 }],
  ['top', plain, { x: 0, y: 0, width: 1920, height: 300 }],
  ['bottom', shifted, { x: 60, y: 780, width: 1860, height: 300 }],
  ['somewhere', plain, { x: 1470, y: 0, width: 450, height: 1040 }],
  ['right', { x: 0, y: 0, width: 400, height: 600 }, { x: 0, y: 0, width: 400, height: 600 }],
])('a panel docked to the %s of %o fills that edge and stays on the screen', (side, workArea, bounds) => {
  expect(dockedPanelBounds(side as PanelPosition, workArea)).toEqual(bounds)
})

test.each<[PanelPosition, typeof plain, object]>([
  ['right', plain, { x: 135, y: 120, width: 1200, height: 800 }],
  ['left', shifted, { x: 615, y: 153, width: 1200, height: 800 }],
  ['top', plain, { x: 360, y: 300, width: 1200, height: 740 }],
  ['bottom', plain, { x: 360, y: 0, width: 1200, height: 740 }],
  ['right', { x: 0, y: 0, width: 1366, height: 728 }, { x: 0, y: 0, width: 916, height: 728 }],
])('a window beside a panel at the %s of %o is covered nowhere', (side, workArea, bounds) => {
  expect(boundsBesidePanel({ width: 1200, height: 800 }, side, workArea)).toEqual(bounds)
})
