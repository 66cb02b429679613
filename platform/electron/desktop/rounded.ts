import type { Area } from './desktop.ts'

export interface RoundedArea extends Area {
  /** Radii from the top left one on, clockwise. */
  readonly corners: readonly [number, number, number, number]
}

export type Rectangle = readonly [x: number, y: number, width: number, height: number]

/** How far a corner leaves the edge free in this row, counted from its outer end. */
const insetIn = (row: number, radius: number): number => {
  const rise = radius - row - 0.5
  return rise <= 0 ? 0 : Math.round(radius - Math.sqrt(Math.max(0, radius ** 2 - rise ** 2)))
}

/** The rectangles that make up an area with round corners, each row of a corner being one of them. */
const rectanglesOf = ({ corners, ...area }: RoundedArea): Rectangle[] => {
  const [x, y] = [Math.round(area.x), Math.round(area.y)]
  const width = Math.round(area.x + area.width) - x
  const height = Math.round(area.y + area.height) - y
  const [topLeft, topRight, bottomRight, bottomLeft] = corners
  const top = Math.ceil(Math.max(topLeft, topRight))
  const bottom = Math.ceil(Math.max(bottomLeft, bottomRight))
  const row = (at: number, down: number, left: number, right: number): Rectangle => {
    const inset = insetIn(at, left)
    return [x + inset, down, width - inset - insetIn(at, right), 1]
  }
  return [
    ...Array.from({ length: top }, (_, at) => row(at, y + at, topLeft, topRight)),
    [x, y + top, width, height - top - bottom] as const,
    ...Array.from({ length: bottom }, (_, at) => row(at, y + height - 1 - at, bottomLeft, bottomRight)),
  ].filter(([, , across, down]) => across > 0 && down > 0)
}

/** No window is larger. */
export const everything: RoundedArea = { x: 0, y: 0, width: 0x7fff, height: 0x7fff, corners: [0, 0, 0, 0] }

/** What lies both in one of the areas and in a part of the shape. */
export const rectanglesWithin = (areas: readonly RoundedArea[], shape: readonly Area[]): Rectangle[] =>
  areas.flatMap(rectanglesOf).flatMap(([x, y, width, height]) =>
    shape.flatMap((part): Rectangle[] => {
      const [left, top] = [Math.max(x, part.x), Math.max(y, part.y)]
      const [right, bottom] = [
        Math.min(x + width, part.x + part.width),
        Math.min(y + height, part.y + part.height),
      ]
      return right > left && bottom > top ? [[left, top, right - left, bottom - top]] : []
    }),
  )
