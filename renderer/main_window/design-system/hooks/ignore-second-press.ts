const presses = ['mousedown', 'click'] as const

/**
 * What was pressed goes away, and something else moves into its place: the second press of a double click must
 * not reach that, however late a busy window hears of it.
 */
export const ignoreSecondPress = (): void => {
  const ignore = (event: MouseEvent) => {
    if (event.detail < 2) {
      // The system counts from one again: the double click is over.
      for (const press of presses) window.removeEventListener(press, ignore, true)
      return
    }
    event.preventDefault()
    event.stopPropagation()
  }
  for (const press of presses) window.addEventListener(press, ignore, true)
}
