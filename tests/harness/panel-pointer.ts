import type { Locator, Page } from 'playwright-core'
import { eventually, type Norvanta } from './norvanta.ts'

const SCREEN_WIDTH = 1920

/** The real pointer over the open panel, which stands at the right edge of the screen. */
export class PanelPointer {
  readonly #norvanta: Norvanta
  readonly #panel: Page

  constructor(norvanta: Norvanta, panel: Page) {
    this.#norvanta = norvanta
    this.#panel = panel
  }

  async #widthOfPanel(): Promise<number> {
    return Number(await this.#panel.evaluate('innerWidth'))
  }

  /** Its middle on the screen. */
  async placeOf(target: Locator): Promise<string[]> {
    const { x, y, width, height } = (await target.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
    const left = SCREEN_WIDTH - (await this.#widthOfPanel())
    return [left + x + width / 2, y + height / 2].map((pixel) => `${Math.round(pixel)}`)
  }

  /** As a careful hand does: what has only just come may not be on the screen yet, or still be on its way. */
  async press(target: Locator): Promise<void> {
    await this.comeTo(target)
    await this.#norvanta.onScreen('xdotool', 'click', '1')
  }

  async comeTo(target: Locator): Promise<void> {
    await target.scrollIntoViewIfNeeded()
    await eventually('The pointer over the panel', async () => {
      const place = await this.placeOf(target)
      await this.#norvanta.onScreen('xdotool', 'mousemove', ...place, 'mousemove_relative', '1', '1')
      const below = await this.#norvanta.onScreen('xdotool', 'getmouselocation', '--shell')
      const [, window = ''] = /WINDOW=(\d+)/.exec(below) ?? []
      // That window is the frame around ours, which has no name.
      const frame = await this.#norvanta
        .onScreen('xdotool', 'getwindowgeometry', '--shell', window)
        .catch(() => '')
      const isPanel = frame.includes(`WIDTH=${await this.#widthOfPanel()}\n`)
      // What still moves would not be there any more when the press comes.
      return isPanel && `${place}` === `${await this.placeOf(target)}`
    })
  }

  /** Presses at the moment at which the pointer comes from afar, as a finger or an eye tracker does. */
  async jump(target: Locator): Promise<void> {
    const afar = ['mousemove', '9', '9', 'sleep', '0.2']
    const press = ['mousemove', ...(await this.placeOf(target)), 'click', '1']
    await this.#norvanta.onScreen('xdotool', ...afar, ...press)
  }
}
