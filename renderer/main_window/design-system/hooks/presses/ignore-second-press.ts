const presses = ['mousedown', 'click'] as const

/** How long after the first press, and how near to it, another one still belongs to it. */
const SECOND_PRESS_MS = 500
const SECOND_PRESS_PX = 40

/**
 * What was pressed goes away, and something else moves into its place: the second press of a double click must
 * not reach that, however late a busy window hears of it. Told where the first press was, this also ignores the
 * second one of a hand that trembles, which may have moved too far for the system to call it a double click.
 */
export const ignoreSecondPress = (first?: Pick<MouseEvent, 'clientX' | 'clientY'>): void => {
  const end = performance.now() + SECOND_PRESS_MS
  // Keys and programs that press a button count no clicks.
  const isTrembling = ({ detail, timeStamp, clientX, clientY }: MouseEvent) =>
    first !== undefined &&
    detail === 1 &&
    timeStamp < end &&
    Math.hypot(clientX - first.clientX, clientY - first.clientY) < SECOND_PRESS_PX
  // A click only comes once the button is let go, which may be late: what counts is when it was pressed.
  let isHeld = false
  const ignore = (event: MouseEvent) => {
    const isClick = event.type === 'click'
    const isSecond = event.detail > 1 || isTrembling(event) || (isClick && event.detail === 1 && isHeld)
    isHeld = isSecond && !isClick
    if (!isSecond) {
      // The system counts from one again: the double click is over.
      for (const press of presses) window.removeEventListener(press, ignore, true)
      return
    }
    event.preventDefault()
    event.stopPropagation()
  }
  for (const press of presses) window.addEventListener(press, ignore, true)
}
