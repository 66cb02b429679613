import type { KeyboardEvent } from 'react'
import { collapsePanel, focusField } from './collapse-panel.ts'

const takesText = (element: Element): boolean => element.matches('input, textarea, select, [contenteditable]')

/** A blank presses the button that has the keyboard. Some letters need the AltGr key, which counts as two others. */
const isLetter = (event: KeyboardEvent): boolean => {
  const isShortcut = event.ctrlKey || event.altKey || event.metaKey
  const isCharacter = (event.key.length === 1 && event.key !== ' ') || event.key === 'Dead'
  return isCharacter && (!isShortcut || event.getModifierState('AltGraph'))
}

/**
 * Whoever writes while a button has the keyboard means the field: that is what the panel is opened for. The
 * key itself arrives there, since the field has the keyboard before the letter is entered.
 */
export const followPanelKeys = (event: KeyboardEvent): void => {
  const { target, currentTarget } = event
  // Menus and dialogs have keys of their own; they float above the panel.
  const isInPanel = target instanceof Element && currentTarget.contains(target)
  if (!isInPanel || event.defaultPrevented || event.nativeEvent.isComposing) return
  if (event.key === 'Escape') collapsePanel()
  else if (isLetter(event) && !takesText(target)) focusField()
}
