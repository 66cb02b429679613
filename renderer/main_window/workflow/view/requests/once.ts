/** The longest time that systems let pass between the two presses of a double click. */
const DOUBLE_CLICK_MS = 900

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
  window.addEventListener('click', ignore, true)
  setTimeout(() => window.removeEventListener('click', ignore, true), DOUBLE_CLICK_MS)
}
