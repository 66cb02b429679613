import type { Locator, Page } from 'playwright-core'
import type { Camera, Look } from './devices/index.ts'
import { eventually, type Norvanta } from './norvanta.ts'

type Place = [x: number, y: number]

/** How far a head is bent for what lies at least so many pixels away: the further, the faster the pointer. */
const bends = [
  { away: 400, tilt: 44, nod: 48 },
  { away: 150, tilt: 36, nod: 46 },
  { away: 50, tilt: 30, nod: 42 },
  { away: 0, tilt: 26, nod: 38 },
]

/** Somebody who brings the pointer to something with their head, and presses it with a smile. */
export class FacePointer {
  readonly #norvanta: Norvanta
  readonly #camera: Camera

  constructor(norvanta: Norvanta, camera: Camera) {
    this.#norvanta = norvanta
    this.#camera = camera
  }

  /** Smiles until the person sees what they wanted. */
  async press(target: Locator, result: () => Promise<unknown>): Promise<void> {
    await this.comeTo(target)
    await this.#camera.show({ smiles: true })
    await result()
    await this.#rest()
  }

  async comeTo(target: Locator): Promise<void> {
    await target.waitFor()
    await eventually(`The pointer on ${target}`, async () => {
      const { middle, reach } = await this.#placeOf(target.page(), target)
      const from = await this.#pointer()
      const far: Place = [middle[0] - from[0], middle[1] - from[1]]
      if (far.every((distance, axis) => Math.abs(distance) < (reach[axis] ?? 0))) return true
      const axis = Math.abs(far[0]) / reach[0] > Math.abs(far[1]) / reach[1] ? 0 : 1
      await this.#move(axis, far[axis], reach[axis])
      return false
    })
  }

  /** Bends the head until the pointer is there, or would be past it with the next picture. */
  async #move(axis: 0 | 1, far: number, reach: number): Promise<void> {
    const { tilt, nod } = bends.find(({ away }) => Math.abs(far) >= away) ?? { tilt: 0, nod: 0 }
    const look: Look = axis === 0 ? { tilt: far > 0 ? -tilt : tilt } : { nod: far > 0 ? -nod : nod }
    const begin = (await this.#pointer())[axis]
    await this.#camera.show(look)
    let [before, step] = [begin, 0]
    await eventually('A pointer that follows the head', async () => {
      const now = (await this.#pointer())[axis]
      step = Math.max(step, Math.abs(now - before))
      before = now
      const left = Math.abs(far) - Math.abs(now - begin)
      return now !== begin && left < Math.max(reach, step)
    })
    await this.#rest()
  }

  /** The camera sees the head at rest only after a while. */
  async #rest(): Promise<void> {
    await this.#camera.show({})
    let [place, looks] = ['', 0]
    await eventually('A pointer at rest', async () => {
      const now = `${await this.#pointer()}`
      looks = now === place ? looks + 1 : 0
      place = now
      await new Promise((resolve) => setTimeout(resolve, 100))
      return looks > 7
    })
  }

  async #pointer(): Promise<Place> {
    const place = await this.#norvanta.onScreen('xdotool', 'getmouselocation')
    return [Number(/x:(\d+)/.exec(place)?.[1]), Number(/y:(\d+)/.exec(place)?.[1])]
  }

  /** Its middle on the screen, and how far from there it can be pressed. */
  async #placeOf(page: Page, target: Locator): Promise<{ readonly middle: Place; readonly reach: Place }> {
    const { x, y, width, height } = (await target.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
    const [left, top] = await page.evaluate<Place>('[screenX, screenY]')
    return { middle: [left + x + width / 2, top + y + height / 2], reach: [width * 0.45, height * 0.45] }
  }
}
