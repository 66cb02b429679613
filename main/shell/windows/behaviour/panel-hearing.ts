import type { WebContents } from 'electron'

/** Keeps what is meant for the panel until its page can hear of it. */
export class PanelHearing {
  #isListening = false
  #waiting: (() => void)[] = []

  /** Does it now, or as soon as the page listens. */
  whenListening(act: () => void): void {
    if (this.#isListening) act()
    else this.#waiting.push(act)
  }

  /** A page that is lost or loaded again hears nothing until it says so anew. */
  follow(contents: WebContents): void {
    this.#isListening = false
    // The next page may be loaded only after a pause.
    contents.on('render-process-gone', () => this.end())
    contents.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
      if (isMainFrame && !isSameDocument) this.#isListening = false
    })
  }

  begin(): void {
    this.#isListening = true
    for (const act of this.#waiting.splice(0)) act()
  }

  end(): void {
    this.#isListening = false
  }

  /** What one person was to be told is nothing for the next. */
  forget(): void {
    this.#waiting = []
  }
}
