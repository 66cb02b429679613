import { isNorvanta } from './own-application.ts'
import type { AccessibilityElement } from './records.ts'

/** The id of a control in our own page that does just what the one with the given id does. */
export const idOfRepeated = (id: string): string => `${id}-repeated`

/** Leaves out controls of our own windows that only repeat another of these: nobody has to choose between them. */
export const withoutRepeated = (
  elements: readonly AccessibilityElement[],
): readonly AccessibilityElement[] => {
  const repeated = new Set(
    elements.flatMap(({ appName, automationId }) =>
      isNorvanta(appName) && automationId ? idOfRepeated(automationId) : [],
    ),
  )
  return elements.filter(
    ({ appName, automationId = '' }) => !(isNorvanta(appName) && repeated.has(automationId)),
  )
}
