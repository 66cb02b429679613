import type { KeyboardEvent } from 'react'

/** For a field of several lines: Enter acts, and only with Shift it begins another line. */
export const onEnter =
  (act: () => unknown) =>
  (event: KeyboardEvent): void => {
    // With this Enter somebody may still be choosing a character.
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    act()
  }
