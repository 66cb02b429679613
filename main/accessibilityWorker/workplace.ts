import { type AccessibilityApp, type AccessibilityElement, isNorvanta } from '#shared/accessibility'

const isSameApp = (one: AccessibilityApp, other: AccessibilityApp): boolean =>
  one.processId === other.processId && one.appName === other.appName

const isSameElement = (one: AccessibilityElement, other: AccessibilityElement): boolean =>
  one.processId === other.processId && one.runtimeIds.join() === other.runtimeIds.join()

/**
 * Remembers the program and the element that the person works in. A visit to one of Norvanta's own windows, as
 * to write a command there, is no move: the work goes on where it was.
 */
export class Workplace {
  #app: AccessibilityApp | null = null
  #element: AccessibilityElement | null = null
  #isAtNorvanta = false

  /** Returns whether the person has moved to another program. */
  changeApp(app: AccessibilityApp): boolean {
    this.#isAtNorvanta = isNorvanta(app.appName)
    if (this.#isAtNorvanta) return false
    const hasMoved = !this.#app || !isSameApp(this.#app, app)
    this.#app = app
    if (hasMoved) this.#element = null
    return hasMoved
  }

  /** Returns whether the person has moved to another element. */
  changeFocus(element: AccessibilityElement): boolean {
    const isBack = this.#isAtNorvanta
    this.#isAtNorvanta = isNorvanta(element.appName)
    if (this.#isAtNorvanta) return false
    const hasMoved = this.#element ? !isSameElement(this.#element, element) : !isBack
    this.#element = element
    return hasMoved
  }
}
