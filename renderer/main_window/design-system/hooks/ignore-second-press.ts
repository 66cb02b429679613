/** The longest time that systems let pass between the two presses of a double click. */
const DOUBLE_CLICK_MS = 900

const presses = ['mousedown', 'click'] as const

/**
 * What was pressed goes away, and something else moves into its place: the second press of a double click must
 * not reach that.
 */
export const ignoreSecondPress = (): void => {
  const ignore = (event: MouseEvent) => {
    if (event.detail < 2) return
    event.preventDefault()
    event.stopPropagation()
  }
  for (const press of presses) window.addEventListener(press, ignore, true)
  setTimeout(() => {
    for (const press of presses) window.removeEventListener(press, ignore, true)
  }, DOUBLE_CLICK_MS)
}
