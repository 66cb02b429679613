import type { WebContents } from '../contents/web-contents.ts'
import type { Frame } from '../desktop/frame.ts'
import type { WebContentsView } from './web-contents-view.ts'

/** The pages that lie over a window's own, from the lowest to the topmost. */
export class ContentView {
  readonly #frame: Frame
  readonly #onChange: () => void
  #children: readonly WebContentsView[] = []

  constructor(frame: Frame, onChange: () => void) {
    this.#frame = frame
    this.#onChange = onChange
  }

  get children(): WebContentsView[] {
    return [...this.#children]
  }

  get typedInto(): WebContents | undefined {
    return this.#children.find(({ isTypedInto }) => isTypedInto)?.webContents
  }

  /** One that is there already comes to the top. */
  addChildView(view: WebContentsView): void {
    if (view.webContents.isDestroyed()) return
    view.parent?.removeChildView(view)
    this.#children = [...this.#children, view]
    view.moveTo(this, this.#frame)
    this.#onChange()
  }

  removeChildView(view: WebContentsView): void {
    if (!this.#children.includes(view)) return
    this.#children = this.#children.filter((child) => child !== view)
    view.moveTo(undefined, undefined)
  }

  /** Brings them over the window's own page, which may come later than they do. */
  raise(): void {
    for (const view of this.#children) view.raise()
  }

  setSeen(seen: boolean): void {
    for (const view of this.#children) view.setSeen(seen)
  }

  /** The pages outlive the window. */
  destroy(): void {
    for (const view of this.children) this.removeChildView(view)
  }
}
