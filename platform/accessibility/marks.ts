import type { Area, WindowSystem } from './window-system.ts'

const HEIGHT = 30
const DIGIT_WIDTH = 8
const DIGIT_STEP = 14
const DIGIT_HEIGHT = 14
const PADDING = 10
const LINE = 3
/** Of the ends and the corners of lines. */
const ROUND = 2
/** Names that every server knows. */
const WM_NAME = 39
const STRING = 31
const INK = 0xffffff
const PAPER = 0x5b21b6

/** Strokes of the digits, drawn in a field of 8 by 14, as points of one line each. */
const digits: readonly (readonly (readonly number[])[])[] = [
  [[2, 0, 6, 0, 8, 3, 8, 11, 6, 14, 2, 14, 0, 11, 0, 3, 2, 0]],
  [
    [1, 3, 5, 0, 5, 14],
    [1, 14, 8, 14],
  ],
  [[0, 3, 2, 0, 6, 0, 8, 2, 8, 5, 0, 14, 8, 14]],
  [
    [0, 1, 2, 0, 6, 0, 8, 2, 8, 5, 6, 7, 3, 7],
    [6, 7, 8, 9, 8, 12, 6, 14, 2, 14, 0, 13],
  ],
  [[6, 14, 6, 0, 0, 10, 8, 10]],
  [[8, 0, 1, 0, 0, 6, 6, 6, 8, 8, 8, 12, 6, 14, 2, 14, 0, 13]],
  [[7, 0, 3, 0, 0, 5, 0, 11, 2, 14, 6, 14, 8, 12, 8, 8, 6, 6, 2, 6, 0, 8]],
  [[0, 0, 8, 0, 3, 14]],
  [[2, 7, 0, 5, 0, 2, 2, 0, 6, 0, 8, 2, 8, 5, 6, 7, 2, 7, 0, 9, 0, 12, 2, 14, 6, 14, 8, 12, 8, 9, 6, 7]],
  [[8, 6, 6, 8, 2, 8, 0, 6, 0, 2, 2, 0, 6, 0, 8, 3, 8, 9, 5, 14, 1, 14]],
]

/** A rounded plate, as rectangles one below the other. */
const plate = (width: number): readonly (readonly [number, number, number, number])[] =>
  Array.from({ length: HEIGHT }, (_, y) => {
    const fromEdge = Math.min(y, HEIGHT - 1 - y)
    const inset = Math.max(0, [5, 3, 2, 1, 1][fromEdge] ?? 0)
    return [inset, y, width - 2 * inset, 1]
  })

/** Plates with numbers over elements. They take neither the keyboard nor the mouse. */
export class Marks {
  readonly #windows: WindowSystem
  #shown: readonly number[] = []

  constructor(windows: WindowSystem) {
    this.#windows = windows
  }

  show(areas: readonly (Area | null)[]): void {
    this.clear()
    this.#shown = areas.flatMap((area, at) => (area ? [this.#draw(area, at + 1)] : []))
  }

  clear(): void {
    for (const window of this.#shown) this.#windows.x.DestroyWindow(window)
    this.#shown = []
  }

  #draw({ x, y }: Area, number: number): number {
    const { x: server, root, shape } = this.#windows
    const text = [...String(number)].map(Number)
    const width = PADDING * 2 + DIGIT_WIDTH + DIGIT_STEP * (text.length - 1) + 1
    // Painted once as the background, so that nothing that passes over it wipes it away.
    const [window, picture, ink] = [server.AllocID(), server.AllocID(), server.AllocID()]
    server.CreatePixmap(picture, root, this.#windows.depth, width, HEIGHT)
    server.CreateGC(ink, picture, { foreground: PAPER, lineWidth: LINE, capStyle: ROUND, joinStyle: ROUND })
    server.PolyFillRectangle(picture, ink, [0, 0, width, HEIGHT])
    server.ChangeGC(ink, { foreground: INK })
    text.forEach((digit, at) => {
      const left = PADDING + at * DIGIT_STEP
      for (const line of digits[digit] ?? [])
        server.PolyLine(
          0,
          picture,
          ink,
          line.map((value, index) => value + (index % 2 === 0 ? left : (HEIGHT - DIGIT_HEIGHT) / 2)),
        )
    })
    server.FreeGC(ink)

    const left = Math.max(0, Math.round(x - width / 2))
    const top = Math.max(0, Math.round(y - HEIGHT / 2))
    server.CreateWindow(window, root, left, top, width, HEIGHT, 0, 0, 0, 0, {
      backgroundPixmap: picture,
      overrideRedirect: 1,
    })
    server.FreePixmap(picture)
    server.ChangeProperty(0, window, WM_NAME, STRING, 8, Buffer.from(`Norvanta mark ${number}`))
    shape.Rectangles(shape.Op.Set, shape.Kind.Bounding, window, 0, 0, plate(width))
    shape.Rectangles(shape.Op.Set, shape.Kind.Input, window, 0, 0, [])
    server.MapWindow(window)
    server.RaiseWindow(window)
    return window
  }
}
