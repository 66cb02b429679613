import type { BrowserWindow, Rectangle } from 'electron'

type View = BrowserWindow['contentView']

/** The smallest rectangle of whole points that holds all of them. */
const around = (areas: readonly Rectangle[]): Rectangle => {
  const x = Math.floor(Math.min(...areas.map((area) => area.x)))
  const y = Math.floor(Math.min(...areas.map((area) => area.y)))
  const right = Math.ceil(Math.max(...areas.map((area) => area.x + area.width)))
  const bottom = Math.ceil(Math.max(...areas.map((area) => area.y + area.height)))
  return { x, y, width: right - x, height: bottom - y }
}

/**
 * Keeps the panel at its side of the screen, and lets its window be there only where the page shows something. The
 * system itself then knows whom a press is for, also one that comes together with the pointer.
 */
export class PanelPlace {
  readonly #panel: BrowserWindow
  /** The page itself, where windows are always rectangles, and something else has to hold it. */
  readonly #page: View | null
  #strip: Rectangle
  #areas: readonly Rectangle[] = []

  constructor(panel: BrowserWindow, strip: Rectangle, HoldingView: (new () => View) | null) {
    this.#panel = panel
    this.#strip = strip
    this.#page = HoldingView && panel.contentView
    if (HoldingView && this.#page) {
      panel.contentView = new HoldingView()
      panel.contentView.addChildView(this.#page)
    }
    // Nothing is to be seen yet.
    panel.setIgnoreMouseEvents(true)
    this.dock(strip)
  }

  /** The page always fills this strip. */
  dock(strip: Rectangle): void {
    this.#strip = strip
    if (this.#page) this.#cutOut(this.#page)
    else this.#panel.setBounds(strip)
  }

  /** Takes what the page tells in its own measure. */
  show(areas: readonly Rectangle[]): void {
    const zoom = this.#panel.webContents.getZoomFactor()
    const hadAny = this.#areas.length > 0
    this.#areas = areas.map(({ x, y, width, height }) =>
      around([{ x: x * zoom, y: y * zoom, width: width * zoom, height: height * zoom }]),
    )
    const hasAny = areas.length > 0
    if (this.#page) this.#cutOut(this.#page)
    // A shape without a part would be the whole window.
    else if (hasAny) this.#panel.setShape([...this.#areas])
    if (hasAny !== hadAny) this.#panel.setIgnoreMouseEvents(!hasAny)
  }

  /** Makes the window as small as what can be seen, while the page behind it stays where it is. */
  #cutOut(page: View): void {
    const { x, y, width, height } = this.#strip
    const seen = this.#areas.length > 0 ? around(this.#areas) : { x: 0, y: 0, width, height }
    this.#panel.setBounds({ ...seen, x: x + seen.x, y: y + seen.y })
    page.setBounds({ x: -seen.x, y: -seen.y, width, height })
  }
}
