import { AsyncLocalStorage } from 'node:async_hooks'
import { type Clock, systemClock, wait } from '#shared/lib'

/** No text holds up a key for longer, however long it is. */
const PATIENCE_MS = 5000
/** How long a program may take over the last keys of a text. */
const TAKING_MS = 300

/**
 * Keeps what is asked for behind the text that is on its way: whoever says "hello" and then "enter" wants the
 * line to end after the greeting, and not within it. Whoever has a field pressed by its name wants the next text there.
 */
export class InputOrder {
  readonly #clock: Clock
  #texts = 0
  #presses = 0
  #lastText: Promise<unknown> = Promise.resolve()
  /** Settles when the text or press by name that was asked for last is over, or takes too long. */
  #pause: Promise<void> | null = null
  #lastTextEnded = Number.NEGATIVE_INFINITY
  #waiting = 0
  /** Changes when nothing that waits is wanted any more. */
  #round = 0
  #endPresses: () => void = () => {}
  #endPause: () => void = () => {}
  #tellPress: () => void = () => {}
  readonly #assistant = new AsyncLocalStorage<true>()
  #bringBack: (() => Promise<unknown>) | null = null

  constructor(clock: Clock = systemClock) {
    this.#clock = clock
  }

  /** Runs what the assistant does on its own. Everything else is done for people. */
  asAssistant<Result>(act: () => Result): Result {
    return this.#assistant.run(true, act)
  }

  /**
   * While the assistant has a window of its own in front, what people ask for waits until this has brought back theirs.
   * Returns the function that ends it.
   */
  bringBackFirst(bringBack: () => Promise<unknown>): () => void {
    this.#bringBack = bringBack
    return () => {
      if (this.#bringBack === bringBack) this.#bringBack = null
    }
  }

  #inTheirWindow<Result>(act: () => Promise<Result>): Promise<Result> {
    const bringBack = this.#assistant.getStore() ? null : this.#bringBack
    return bringBack ? bringBack().then(act) : act()
  }

  /** One text after another: a second one would cut off the first. */
  runText<Result>(type: () => Promise<Result>): Promise<Result> {
    return this.#inTheirWindow(() => this.#runText(type))
  }

  #runText<Result>(type: () => Promise<Result>): Promise<Result> {
    const last = this.#lastText
    const pause = this.#pause
    const typeInTurn = async () => {
      await last
      // Keys that were asked for between the two come between them.
      await pause
      return type()
    }
    const typed = this.#texts > 0 || this.#presses > 0 ? typeInTurn() : type()
    this.#texts++
    const end = () => {
      this.#texts--
      this.#lastTextEnded = this.#clock.now()
    }
    this.#lastText = typed.then(end, end)
    this.#pauseDuring(this.#lastText)
    return typed
  }

  /**
   * For a text that waits itself, since the person is elsewhere: keys and clicks go ahead of it. False when another text
   * waits for its end.
   */
  standBack(): boolean {
    this.#endPause()
    return this.#texts < 2
  }

  /** Tells of each press by name right before it. */
  onPress(listener: () => void): void {
    this.#tellPress = listener
  }

  /** Keys and clicks. False when they were dropped. */
  run(act: () => Promise<boolean>): Promise<boolean> {
    return this.#inTheirWindow(() => (this.#pause ? this.#wait(this.#pause, act) : act()))
  }

  /**
   * Runs an act that reaches a program by another way than its keys, as a press of a button by its name does: it would
   * be there before the end of the text.
   */
  runAside(act: () => Promise<boolean>): Promise<boolean> {
    return this.#inTheirWindow(() => {
      const isRecent = this.#clock.now() - this.#lastTextEnded < TAKING_MS
      return this.#pause || isRecent ? this.#wait(this.#textIsTaken(), act) : act()
    })
  }

  /** Presses something by its name, which may move the focus: texts, keys and clicks wait until that is over. */
  runPress(press: () => Promise<unknown>): Promise<boolean> {
    const pressed = this.runAside(async () => {
      const isStopped = new Promise<void>((resolve) => {
        this.#endPresses = resolve
      })
      this.#tellPress()
      await Promise.race([press(), isStopped])
      return true
    })
    this.#presses++
    const end = () => {
      this.#presses--
    }
    this.#pauseDuring(pressed.then(end, end))
    return pressed
  }

  /** Runs an act that may overtake a text, but none of the keys and clicks that wait for it. */
  runFreely(act: () => Promise<boolean>): Promise<boolean> {
    return this.#waiting > 0 ? this.run(act) : act()
  }

  /** Whether keys or clicks wait for a text. */
  get hasWaiting(): boolean {
    return this.#waiting > 0
  }

  /** Drops all acts that wait for a text. */
  drop(): void {
    this.#round++
    this.#waiting = 0
    this.#endPresses()
  }

  async #textIsTaken(): Promise<void> {
    await this.#pause
    await wait(this.#clock, TAKING_MS)
  }

  /** Whoever says several things in one breath has each of them wait for the one before, so its time begins later. */
  #pauseDuring(act: Promise<unknown>): void {
    const former = this.#pause
    const endInTime = async () => {
      await former
      await new Promise<void>((resolve) => {
        const stopTimer = this.#clock.after(PATIENCE_MS, resolve)
        const end = () => {
          stopTimer()
          resolve()
        }
        this.#endPause = end
        void act.then(end)
      })
    }
    const pause = endInTime()
    this.#pause = pause
    void pause.then(() => {
      if (this.#pause === pause) this.#pause = null
    })
  }

  async #wait(pause: Promise<void>, act: () => Promise<boolean>): Promise<boolean> {
    const round = this.#round
    this.#waiting++
    await pause
    if (round !== this.#round) return false
    this.#waiting--
    return act()
  }
}
