import type { MouseEvent } from 'react'
import { actInProgram } from '#renderer/controls/commands'

const isTextField = (element: Element | null): boolean =>
  element instanceof HTMLElement &&
  (element.isContentEditable || element.matches('textarea, input:not([type=checkbox], [type=radio])'))

/** The keyboard was in this window before the press, which would bring it here. */
let wasHere = false
/** Somebody writes in this window, and wants to speak into the same field. */
let isWriting = false

/**
 * For what people press before they speak. Pressed with the mouse it gives the keyboard back to the program that they
 * work in, or leaves it in the field of this window in which they write. Keys leave the keyboard where it is.
 */
export const keyboardReturn = {
  onPointerMove(): void {
    wasHere = document.hasFocus()
  },
  onMouseDown(event: MouseEvent): void {
    isWriting = wasHere && isTextField(document.activeElement)
    if (isWriting) event.preventDefault()
  },
  onClick({ detail }: MouseEvent): void {
    if (detail > 0 && !isWriting) void actInProgram(() => undefined)
  },
}
