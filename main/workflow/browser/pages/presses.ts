import type { WebContents } from 'electron'
import { systemClock, wait } from '#shared/lib'
import { evaluateIn } from './evaluate.ts'

/** People press twice where once is enough. */
const TAB_PAUSE_MS = 500

/**
 * Whether somebody has pressed something in a page, in whichever way they press. Without that it may neither open a
 * tab nor ask where to put a file.
 */
export class Presses {
  readonly #contents: WebContents
  #isOpening = false
  /** Somebody left the last page by a press, perhaps for one that begins a download. */
  #isLedOn = false
  #mayOfferFile = false

  constructor(contents: WebContents) {
    this.#contents = contents
    contents.on('will-navigate', async () => {
      if (await this.#wasPressed()) this.#isLedOn = true
    })
    contents.on('did-navigate', () => {
      this.#mayOfferFile = this.#isLedOn
      this.#isLedOn = false
    })
  }

  /** Somebody wants to see an address, which may be that of a file. */
  expectFile(): void {
    this.#mayOfferFile = true
  }

  /** True once for each time. */
  takeFileOffer(): boolean {
    const mayOffer = this.#mayOfferFile
    this.#mayOfferFile = false
    return mayOffer
  }

  /** Opens one tab at a time. */
  async openTab(open: () => void): Promise<void> {
    if (this.#isOpening) return
    this.#isOpening = true
    if (await this.#wasPressed()) {
      open()
      await wait(systemClock, TAB_PAUSE_MS)
    }
    this.#isOpening = false
  }

  /** Only the page knows of those that came by a screen reader or the like. */
  #wasPressed(): Promise<boolean> {
    return evaluateIn(this.#contents, 'navigator.userActivation.hasBeenActive').then(
      (value) => value === true,
      () => false,
    )
  }
}
