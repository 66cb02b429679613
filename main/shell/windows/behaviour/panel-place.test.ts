import type { BrowserWindow, Rectangle } from 'electron'
import { expect, test } from 'vitest'
import { PanelPlace } from './panel-place.ts'

const strip = { x: 1470, y: 40, width: 450, height: 1000 }
const [button, hint] = [
  { x: 200, y: 240.2, width: 25, height: 40 },
  { x: 100, y: 200, width: 50, height: 20 },
]

/** A panel whose page is zoomed to twice its size. */
const createWindow = () => {
  const asked = { bounds: [] as Rectangle[], shapes: [] as Rectangle[][], ignores: [] as boolean[] }
  const page = { bounds: [] as Rectangle[], setBounds: (bounds: Rectangle) => void page.bounds.push(bounds) }
  const window = {
    contentView: page as unknown,
    webContents: { getZoomFactor: () => 2 },
    setBounds: (bounds: Rectangle) => void asked.bounds.push(bounds),
    setShape: (shape: Rectangle[]) => void asked.shapes.push(shape),
    setIgnoreMouseEvents: (ignores: boolean) => void asked.ignores.push(ignores),
  }
  return { asked, page, window: window as unknown as BrowserWindow }
}

test('a window that can have any shape is there only where its page shows something', () => {
  const { asked, window } = createWindow()
  const place = new PanelPlace(window, strip, null)
  place.show([button, hint])
  place.show([])
  expect(asked).toEqual({
    bounds: [strip],
    shapes: [
      [
        { x: 400, y: 480, width: 50, height: 81 },
        { x: 200, y: 400, width: 100, height: 40 },
      ],
    ],
    // A shape without a part would be the whole window.
    ignores: [true, false, true],
  })
})

test('on macOS the window is as small as what it shows, and its page stays where it is', () => {
  const { asked, page, window } = createWindow()
  class Holder {
    readonly held: unknown[] = []
    addChildView = (view: unknown) => void this.held.push(view)
  }
  const place = new PanelPlace(window, strip, Holder as unknown as new () => BrowserWindow['contentView'])
  expect(window.contentView).toMatchObject({ held: [page] })
  const pagePlace = () => {
    const [outer, inner] = [asked.bounds.at(-1), page.bounds.at(-1)]
    return { ...inner, x: (outer?.x ?? 0) + (inner?.x ?? 0), y: (outer?.y ?? 0) + (inner?.y ?? 0) }
  }
  expect([asked.bounds.at(-1), pagePlace()]).toEqual([strip, strip])
  place.show([button])
  expect([asked.bounds.at(-1), pagePlace()]).toEqual([{ x: 1870, y: 520, width: 50, height: 81 }, strip])

  // The screen changes, and the page tells only later what it shows there.
  const smaller = { x: 830, y: 0, width: 450, height: 680 }
  place.dock(smaller)
  expect(pagePlace()).toEqual(smaller)
  expect(asked.ignores).toEqual([true, false])
})
