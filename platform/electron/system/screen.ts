import { EventEmitter } from 'node:events'
import type { Area, Monitor } from '../desktop/desktop.ts'
import { eventWith } from '../lib/event.ts'
import { runtime } from '../runtime.ts'

interface Point {
  readonly x: number
  readonly y: number
}

const displayOf = ({ bounds, workArea }: Monitor, at: number) => ({
  id: at + 1,
  label: `Screen ${at + 1}`,
  bounds,
  workArea,
  size: { width: bounds.width, height: bounds.height },
  workAreaSize: { width: workArea.width, height: workArea.height },
  nativeOrigin: { x: bounds.x, y: bounds.y },
  scaleFactor: 1,
  rotation: 0,
  internal: false,
  detected: true,
  monochrome: false,
  colorDepth: 24,
  colorSpace: '{primaries:BT709, transfer:SRGB, matrix:RGB, range:FULL}',
  depthPerComponent: 8,
  displayFrequency: 60,
  maximumCursorSize: { width: 0, height: 0 },
  touchSupport: 'unknown' as const,
  accelerometerSupport: 'unknown' as const,
})
type Display = ReturnType<typeof displayOf>

const distance = ({ x, y }: Point, area: Area): number =>
  Math.hypot(
    Math.max(area.x - x, 0, x - area.x - area.width + 1),
    Math.max(area.y - y, 0, y - area.y - area.height + 1),
  )

/** The monitors and the pointer. */
export class Screen extends EventEmitter {
  #displays: readonly Display[] = []

  /** Called when the window system is there. */
  start(): void {
    this.#displays = runtime.desktop.monitors.map(displayOf)
    runtime.desktop.on('monitors', () => this.#compare(runtime.desktop.monitors.map(displayOf)))
  }

  getAllDisplays(): Display[] {
    return [...this.#displays]
  }

  getPrimaryDisplay(): Display {
    const [first] = this.#displays
    if (!first) throw new Error('The screen can only be used after the application is ready')
    return first
  }

  getDisplayNearestPoint(point: Point): Display {
    return this.#displays.reduce(
      (best, display) => (distance(point, display.bounds) < distance(point, best.bounds) ? display : best),
      this.getPrimaryDisplay(),
    )
  }

  /** One of our points is one pixel. */
  screenToDipPoint({ x, y }: Point): Point {
    return { x, y }
  }

  getDisplayMatching({ x, y, width, height }: Area): Display {
    return this.getDisplayNearestPoint({ x: x + width / 2, y: y + height / 2 })
  }

  #compare(displays: readonly Display[]): void {
    const before = this.#displays
    this.#displays = displays
    for (const display of displays) {
      const old = before.find(({ id }) => id === display.id)
      if (!old) this.emit('display-added', eventWith({}), display)
      else {
        const changed = (['bounds', 'workArea'] as const).filter(
          (name) => JSON.stringify(old[name]) !== JSON.stringify(display[name]),
        )
        if (changed.length > 0) this.emit('display-metrics-changed', eventWith({}), display, changed)
      }
    }
    for (const display of before)
      if (!displays.some(({ id }) => id === display.id)) this.emit('display-removed', eventWith({}), display)
  }
}

export const screen = new Screen()
