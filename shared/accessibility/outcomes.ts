import type { Scope, TextQuery } from './native-module.ts'
import type { AccessibilityElement } from './records.ts'

/**
 * What went wrong, as far as the worker's owner and the windows tell it apart. "ModuleMissing": the native
 * module isn't installed on this computer.
 */
export type AccessibilityErrorCode =
  | 'Permission'
  | 'ModuleMissing'
  | 'Initialization'
  | 'Termination'
  | 'ClearHighlights'
  | 'TryClick'
  | 'Worker'

export interface AccessibilityStatus {
  /** "cancelled" ends "processing" when a stop came before the click. */
  readonly status: 'ready' | 'processing' | 'cancelled' | 'terminated' | 'error'
  readonly errorCode?: AccessibilityErrorCode | 'UnsupportedPlatform' | 'Unknown'
  /** With "ready", the program in front as JSON. */
  readonly message?: string
}

export interface ClickRequest {
  readonly names: readonly string[]
  /** Marks the elements with numbers when there are several. */
  readonly highlightOnConflict: boolean
}

export interface ClickResult {
  /** How many elements were found, or 1 after a click. */
  readonly count: number
  readonly success: boolean
  /** What was clicked. */
  readonly element?: AccessibilityElement
}

export interface FindTextRequest {
  readonly scope: Scope
  readonly query: TextQuery
}
