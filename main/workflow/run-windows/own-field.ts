import { hasTargetChanged, requestAccessibilityMethod } from '#main/control/accessibility'
import { type AccessibilityElement, isNorvanta } from '#shared/accessibility'
import { type Clock, wait } from '#shared/lib'
import type { Presses } from './presses.ts'

/** Pages that load move the keyboard this late. */
const FOLLOWS_MS = 30_000
const LOOK_AGAIN_MS = 1000
/** Many write on as soon as they have asked. */
const FIRST_LOOK_MS = 50

/** Null when the element takes no text, or isn't there any more. */
const fieldOf = (element: AccessibilityElement) =>
  requestAccessibilityMethod('resolveTypeTarget', { args: { element } })

export interface OwnFieldParts {
  /** What has the keyboard; null when nobody can tell. */
  readonly findFocus: () => Promise<AccessibilityElement | null>
  readonly clock: Clock
  readonly presses: Pick<Presses, 'latest'>
}

/**
 * The field in which a run writes: the one where somebody was when they asked, then the one to which its latest step has
 * led. Whoever goes to another one in the same window, to search or to name a file, wants their own words there, however
 * long they think about them.
 */
export class OwnField {
  readonly #parts: OwnFieldParts
  #field: AccessibilityElement | null = null
  #since = 0
  #title = ''
  #turn: object | null = null

  constructor(parts: OwnFieldParts) {
    this.#parts = parts
  }

  /** The title of its window, which may be that of a dialog meanwhile. */
  get title(): string {
    return this.#title
  }

  /**
   * The run has come to a window, or a step has done something there, which may open a dialog a moment later. Until somebody
   * presses anything, nobody else moves the keyboard.
   */
  async follow(title: string, isByStep: boolean): Promise<void> {
    const { clock, presses, findFocus } = this.#parts
    const turn = {}
    this.#turn = turn
    this.#field = null
    this.#title = title
    this.#since = clock.now()
    if (isByStep) await wait(clock, LOOK_AGAIN_MS)
    while (turn === this.#turn && clock.now() - this.#since < FOLLOWS_MS) {
      const element = await findFocus()
      const field = element && (await fieldOf(element))
      await wait(clock, this.#field ? LOOK_AGAIN_MS : FIRST_LOOK_MS)
      // The press that has led there may be known only now.
      if (turn !== this.#turn || presses.latest > this.#since) return
      if (element && !isNorvanta(element.appName)) this.#field = field
    }
  }

  /** The run is over. */
  end(): void {
    this.#turn = null
  }

  /** Whether somebody has gone to another one, and it is still there. */
  async isLeft(): Promise<boolean> {
    const field = this.#field
    if (!field || this.#parts.presses.latest <= this.#since) return false
    const now = await this.#parts.findFocus()
    return now !== null && hasTargetChanged(field, now) && (await fieldOf(field)) !== null
  }

  /** Gives it the keyboard again, since nobody is there. */
  async comeBack(): Promise<void> {
    await requestAccessibilityMethod('setFocusOnElement', { args: { element: this.#field } })
  }
}
