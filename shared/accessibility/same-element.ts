import type { AccessibilityElement } from './records.ts'

/** Only some programs number their elements; of others the name and the kind have to do. */
export const isSameElement = (one: AccessibilityElement, other: AccessibilityElement): boolean =>
  one.runtimeIds.length > 0 && other.runtimeIds.length > 0
    ? one.runtimeIds.join() === other.runtimeIds.join()
    : one.processId === other.processId && one.name === other.name && one.controlType === other.controlType
