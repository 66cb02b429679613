import type { WebContents } from 'electron'

/** Keeps what is meant for the panel until its page can hear of it. */
export class PanelHearing {
  #isListening = false
  #waiting: (() => void)[] = []
  /** What the page was told and hasn't confirmed, the oldest first. */
  #unconfirmed: (() => void)[] = []

  get isListening(): boolean {
    return this.#isListening
  }

  /** Does it now, or as soon as the page listens. */
  whenListening(act: () => void): void {
    if (this.#isListening) act()
    else this.#waiting.push(act)
  }

  /** Does it again for the next page when this one is lost before it has confirmed it: it may have hung for a while. */
  untilConfirmed(act: () => void): void {
    this.whenListening(() => {
      this.#unconfirmed.push(act)
      act()
    })
  }

  confirm(): void {
    this.#unconfirmed.shift()
  }

  /** A page that is lost or loaded again hears nothing until it says so anew. */
  follow(contents: WebContents): void {
    this.#isListening = false
    // The next page may be loaded only after a pause.
    contents.on('render-process-gone', () => this.#losePage())
    contents.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
      if (isMainFrame && !isSameDocument) this.#losePage()
    })
  }

  begin(): void {
    this.#isListening = true
    for (const act of this.#waiting.splice(0)) act()
  }

  end(): void {
    this.#isListening = false
    this.#unconfirmed = []
  }

  /** What one person was to be told is nothing for the next. */
  forget(): void {
    this.#waiting = []
    this.#unconfirmed = []
  }

  #losePage(): void {
    this.#isListening = false
    const later = this.#waiting.splice(0)
    for (const act of this.#unconfirmed.splice(0)) this.untilConfirmed(act)
    this.#waiting.push(...later)
  }
}
