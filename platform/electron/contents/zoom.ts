/** Which pages are zoomed together: those of a site, each by itself, or none. */
export type ZoomMode = 'default' | 'isolated' | 'manual' | 'disabled'

export interface ZoomedPage {
  /** The site that it shows, in its session; pages of the same site look alike. */
  readonly site: string
  /** How large it is where nobody has zoomed the site. */
  readonly usualFactor: number
  zoomTo(factor: number): void
}

const STEP = 1.2
const levelOf = (factor: number): number => Math.log(factor) / Math.log(STEP)
const [LEAST, MOST] = [levelOf(0.25), levelOf(5)]

const all = new Set<Zoom>()
const levelsOfSites = new Map<string, number>()

/** How large a page is shown. */
export class Zoom {
  readonly #page: ZoomedPage
  #mode: ZoomMode = 'default'
  #level = 0

  constructor(page: ZoomedPage) {
    this.#page = page
    all.add(this)
  }

  get mode(): ZoomMode {
    return this.#mode
  }

  set mode(mode: ZoomMode) {
    if (!['default', 'isolated', 'manual', 'disabled'].includes(mode))
      throw new TypeError(`There is no zoom mode '${mode}'`)
    this.#mode = mode
    if (mode === 'disabled') this.#show(0)
    else if (mode === 'default') this.follow()
  }

  get level(): number {
    return this.#level
  }

  set level(level: number) {
    const allowed = Math.min(MOST, Math.max(LEAST, level))
    if (this.#mode === 'isolated') this.#show(allowed)
    // Whoever manages it by hand is only told what was asked for.
    else if (this.#mode === 'manual') this.#level = allowed
    else if (this.#mode === 'default') {
      levelsOfSites.set(this.#page.site, allowed)
      for (const zoom of all) zoom.follow()
    }
  }

  get factor(): number {
    return STEP ** this.#level
  }

  set factor(factor: number) {
    if (!(factor > 0)) throw new Error("'zoomFactor' must be a double greater than 0.0")
    this.level = levelOf(factor)
  }

  /** Looks as the other pages of its site do. Called when it shows another page, too. */
  follow(): void {
    const level = levelsOfSites.get(this.#page.site) ?? levelOf(this.#page.usualFactor)
    if (this.#mode === 'default' && level !== this.#level) this.#show(level)
  }

  end(): void {
    all.delete(this)
  }

  #show(level: number): void {
    this.#level = level
    this.#page.zoomTo(this.factor)
  }
}
