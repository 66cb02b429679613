import type { MouseEvent } from 'react'
import { returnKeyboardToSpeak } from '#renderer/controls/commands'
import { invokeFromRenderer } from '#renderer/messaging'
import { useDesktopPanelStore } from '../store/index.ts'

/** An open panel has the keyboard in its field, which says nothing yet. A text that was sent stays there, too. */
const isBegunText = (element: Element | null): boolean =>
  (element instanceof HTMLTextAreaElement || element instanceof HTMLInputElement) &&
  element.value !== '' &&
  element.value !== useDesktopPanelStore.getState().sentText

/** The keyboard was in this window before the press, which would bring it here. */
let wasHere = false
/** Somebody has begun a text in this window, and wants to go on with it by voice. */
let isWriting = false
/** Presses after which the program hasn't got the keyboard back yet. */
let returns = 0

/** Tells whether the keyboard is here only for a press, and on its way back. */
export const isKeyboardReturning = (): boolean => returns > 0

const returnKeyboard = async () => {
  returns++
  await returnKeyboardToSpeak()
  returns--
}

/**
 * For whoever asks aloud to dictate. An open panel has the keyboard only because it was opened, and they read there that
 * they type in their program. With a text that they have begun here they go on.
 */
export const leaveUnbegunField = async (): Promise<void> => {
  if (isBegunText(document.activeElement)) return
  if (await invokeFromRenderer('shell-is-focused').catch(() => false)) await returnKeyboard()
}

/**
 * For what people press before they speak. Pressed with the mouse it gives the keyboard back to the program that they
 * work in, or leaves it with a text that they have begun here. Keys leave the keyboard where it is.
 */
export const keyboardReturn = {
  onPointerMove(): void {
    wasHere = document.hasFocus()
  },
  onMouseDown(event: MouseEvent): void {
    isWriting = wasHere && isBegunText(document.activeElement)
    if (isWriting) event.preventDefault()
  },
  onClick({ detail }: MouseEvent): void {
    if (detail > 0 && !isWriting) void returnKeyboard()
  },
}
