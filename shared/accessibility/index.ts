/**
 * The controls that programs show on the screen, and the native module that reads and presses them.
 *
 * For others:
 * - `isSameElement`: whether the keyboard is still where it was
 */

export { answer, Refusal, unlessRefused } from './answer.ts'
export {
  type Control,
  findControls,
  indexOfNamed,
  readQuery,
  wholeNamesFirst,
  wholeNamesOnly,
  withoutBrackets,
} from './find-controls.ts'
export { isInteractiveType } from './interactive-types.ts'
export {
  ChangeEventType,
  type NativeAccessibility,
  type NativeResult,
  QueryType,
  ResultType,
  Scope,
  type TextQuery,
  /** @public What the native module calls a text unit encloses the text that a request finds. */
  TextUnit as EnclosingUnit,
} from './native-module.ts'
export type {
  AccessibilityErrorCode,
  AccessibilityStatus,
  ClickRequest,
  ClickResult,
  FindTextRequest,
} from './outcomes.ts'
export { getCursorFocusApp, getRelevantScope, isNorvanta } from './own-application.ts'
export type { AccessibilityApp, AccessibilityElement, Point, SnapshotNode, TextAtCaret } from './records.ts'
export { idOfRepeated, withoutRepeated } from './repeated-controls.ts'
export { isSameElement, isSameWindow } from './same-element.ts'
export { spokenAnd } from './spoken-and.ts'
export { stripEncodedContent } from './strip-encoded-content.ts'
export { enclosingText, findSpans, type Span, withoutEmbedded } from './text-match.ts'
