import type { AccessibilityApp, AccessibilityElement } from './records.ts'

/** Only some programs number their elements; of others the name and the kind have to do. */
export const isSameElement = (one: AccessibilityElement, other: AccessibilityElement): boolean =>
  one.runtimeIds.length > 0 && other.runtimeIds.length > 0
    ? one.runtimeIds.join() === other.runtimeIds.join()
    : one.processId === other.processId && one.name === other.name && one.controlType === other.controlType

type InWindow = Pick<AccessibilityApp, 'window' | 'processId' | 'appName'>

/** Two windows of one program are told apart wherever the system names them. */
export const isSameWindow = (one: InWindow, other: InWindow): boolean =>
  one.window !== undefined && other.window !== undefined
    ? one.window === other.window
    : one.processId === other.processId && one.appName === other.appName
