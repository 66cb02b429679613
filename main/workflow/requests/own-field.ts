import { hasTargetChanged, requestAccessibilityMethod } from '#main/control/accessibility'
import type { AccessibilityElement } from '#shared/accessibility'

const withoutBlanks = (text: string): string => text.replace(/\s/g, '')

/** The field in which a run has written last, and what it has written there. */
export class OwnField {
  #element: AccessibilityElement | null = null
  #text = ''

  note(element: AccessibilityElement, text: string): void {
    if (!this.#element || hasTargetChanged(this.#element, element)) this.#text = ''
    this.#element = element
    this.#text += withoutBlanks(text)
  }

  /**
   * Tells what may be done in a field without touching a text of somebody else: to write there, or to change it as
   * well.
   */
  async allows(element: AccessibilityElement | null): Promise<'write' | 'change' | null> {
    const text = element && (await requestAccessibilityMethod('getElementText', { args: { element } }))
    // Nobody can tell what stands there.
    if (!element || typeof text !== 'string') return null
    const found = withoutBlanks(text)
    if (!found) return 'write'
    const isOwn = this.#element && !hasTargetChanged(this.#element, element) && this.#text.includes(found)
    return isOwn ? 'change' : null
  }
}
