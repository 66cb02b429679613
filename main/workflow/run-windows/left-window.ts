import type { ProgramInFront } from '#shared/app-names'
import { type Clock, together, wait } from '#shared/lib'
import type { Presses } from './presses.ts'

const COMES_WITHIN_MS = 3000
const LOOK_AGAIN_MS = 50

export interface LeftWindowParts {
  readonly presses: Pick<Presses, 'onSign'>
  readonly showWindow: (window: string) => Promise<unknown>
  /** Gives what brings back the window of ours that has the keyboard; null while it is another program's. */
  readonly findOwnFocus: () => (() => void) | null
  /** What people ask for waits until the function has brought back their window; returns the one that ends that. */
  readonly bringBackFirst: (bringBack: () => Promise<unknown>) => () => void
  readonly clock: Clock
}

interface Run {
  /** Whether somebody has been away for so long that nothing is taken from them. */
  readonly isAlone: () => boolean
  /** Gives the program in front. */
  readonly look: () => Promise<ProgramInFront | null>
  /** Whether the window is one of the run's. */
  readonly isOwn: (program: ProgramInFront) => boolean
  /** Called for the window that comes back in front of them. */
  readonly noteGivenBack: (program: ProgramInFront) => void
  /** A program was opened whose window is still to come. */
  readonly isStarting: () => boolean
  /** Whether the last step may still bring a window. */
  readonly mayOpen: () => boolean
}

/**
 * The window in front of which somebody has gone away. As long as nobody is there, a run may bring others forward, each
 * for one step. Whoever comes back finds their own in front, also in the middle of a step, and what they say goes there.
 */
export class LeftWindow {
  readonly #parts: LeftWindowParts
  readonly #run: Run
  #program: ProgramInFront | null = null
  /** Brings back a window of ours in which they were. */
  #focusOwn: (() => void) | null = null
  /** For a step another one is in front. */
  #isCovered = false
  #isBack = false
  #isShowing = false
  /** Changes with each step and its end. */
  #round = 0
  #showing: Promise<void> = Promise.resolve()
  #stopListening = () => {}

  constructor(parts: LeftWindowParts, run: Run) {
    this.#parts = parts
    this.#run = run
  }

  /** Settles once nothing is on its way to the front. */
  get settled(): Promise<void> {
    return this.#showing
  }

  /** They are back, and something is still to come that mustn't stay in front of them. */
  get isKept(): boolean {
    return this.#program !== null && this.#isBack
  }

  /** Whether another window may come forward now for a step. `giveBack` has to follow. */
  async leave(): Promise<boolean> {
    const { presses, findOwnFocus, bringBackFirst } = this.#parts
    const focusOwn = this.#program ? this.#focusOwn : findOwnFocus()
    const program = this.#program ?? (await this.#run.look())
    // Where windows have no names nobody could bring it back.
    if (program?.window === undefined || !this.#run.isAlone()) return false
    this.#forget()
    this.#program = program
    this.#focusOwn = focusOwn
    this.#isBack = false
    this.#stopListening = together(
      presses.onSign((isClick) => {
        // They write on where they click.
        if (isClick) this.#focusOwn = null
        void this.#comeBack()
      }),
      bringBackFirst(() => this.#comeBack()),
    )
    this.beginStep()
    return true
  }

  /** The run works in the window in front. */
  beginStep(): void {
    this.#round++
    this.#isCovered = this.#program !== null
  }

  /** Called at the end of each step. What that opens may come later. */
  async giveBack(): Promise<void> {
    if (!this.#program) return
    const round = ++this.#round
    const isOver = () => round !== this.#round || !this.#program
    await this.#show()
    while (!isOver() && this.#run.mayOpen()) {
      await wait(this.#parts.clock, LOOK_AGAIN_MS)
      const inFront = await this.#run.look()
      if (isOver()) return
      if (this.#isBack && this.#run.isStarting()) this.#moveTo(inFront ?? this.#program)
      else await this.#show()
    }
    if (!isOver()) this.#forget()
  }

  async #comeBack(): Promise<void> {
    this.#isBack = true
    if (this.#isCovered) await this.#show()
    // A program that is starting would come up in front of them.
    if (this.#run.isStarting()) void this.giveBack()
    else this.#forget()
  }

  /** They may press many keys until it is there. */
  #show(): Promise<void> {
    if (!this.#isShowing) {
      this.#isShowing = true
      this.#showing = this.#bringForward().finally(() => {
        this.#isShowing = false
      })
    }
    return this.#showing
  }

  async #bringForward(): Promise<void> {
    const { showWindow, clock } = this.#parts
    const end = clock.now() + COMES_WITHIN_MS
    for (let isAsked = false; clock.now() < end; isAsked = true) {
      const inFront = await this.#run.look()
      const program = this.#program
      if (!program || !inFront || inFront.window === program.window) break
      if (!this.#run.isOwn(inFront)) {
        this.#moveTo(inFront)
        break
      }
      this.#focusOwn ??= this.#parts.findOwnFocus()
      this.#run.noteGivenBack(program)
      if (isAsked) await wait(clock, LOOK_AGAIN_MS)
      else await showWindow(program.window ?? '')
    }
    if (this.#program && !this.#parts.findOwnFocus()) this.#focusOwn?.()
    this.#isCovered = false
  }

  #moveTo(program: ProgramInFront | null): void {
    this.#program = program
    this.#focusOwn = this.#parts.findOwnFocus()
  }

  #forget(): void {
    this.#program = null
    this.#focusOwn = null
    this.#isCovered = false
    this.#stopListening()
    this.#stopListening = () => {}
  }
}
