import { lettersOf } from '#shared/lib'

/** Without signs, and without what programs add in brackets: "*Letter", "Letter [changed]", "(3) Inbox". */
const plainTitle = (title: string): string => lettersOf(title.replace(/\(.*?\)|\[.*?\]/g, ''))

/**
 * The document in which a run works. A program may show several in one window, as a browser does with its tabs, and only
 * their titles tell them apart. Those change by themselves, too: pages load, and letters arrive.
 */
export class OwnDocument {
  /** Its title, and the one before that: what stands there now may be a dialog's. */
  #titles: readonly string[]
  /** Somebody has turned to another one. */
  isLeft = false

  constructor(title = '') {
    this.#titles = [plainTitle(title)]
  }

  /** Called with each new title of its window. */
  follow(title: string, isByPerson: boolean): void {
    const plain = plainTitle(title)
    this.isLeft = !this.#titles.includes(plain) && (this.isLeft || isByPerson)
    if (!this.isLeft) this.#titles = [plain, ...this.#titles.filter((other) => other !== plain)].slice(0, 2)
  }
}
