import { EventEmitter } from 'node:events'
import type { NativeImage } from '../lib/native-image.ts'
import type { Menu } from './menu.ts'

/** The icons that are there, the oldest first. */
export const trays = new Set<Tray>()

/** The icon beside the clock. The screen here has no place for one, so it is only remembered. */
export class Tray extends EventEmitter {
  #isDestroyed = false
  #title = ''
  image: NativeImage | string
  toolTip = ''
  menu: Menu | null = null

  constructor(image: NativeImage | string) {
    super()
    this.image = image
    trays.add(this)
  }

  setImage(image: NativeImage | string): void {
    this.image = image
  }

  setToolTip(text: string): void {
    this.toolTip = text
  }

  setTitle(title: string): void {
    this.#title = title
  }

  getTitle(): string {
    return this.#title
  }

  setContextMenu(menu: Menu | null): void {
    this.menu = menu
  }

  destroy(): void {
    this.#isDestroyed = true
    trays.delete(this)
  }

  isDestroyed(): boolean {
    return this.#isDestroyed
  }
}
