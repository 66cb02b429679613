const presses = ['mousedown', 'click'] as const

/** How long after the first press, and how near to it, another one still belongs to it. */
const SECOND_PRESS_MS = 500
const SECOND_PRESS_PX = 40

type Press = Pick<MouseEvent, 'clientX' | 'clientY' | 'timeStamp'>

/**
 * What was pressed goes away, and something else moves into its place: the second press of a double click must
 * not reach that, however late a busy window hears of it. Told where the first press was, this also ignores the
 * second one of a hand that trembles, which may have moved too far for the system to call it a double click.
 */
export const ignoreSecondPress = (first?: Press, reach = SECOND_PRESS_PX): void => {
  // Keys and programs that press a button count no clicks.
  const isTrembling = ({ detail, timeStamp, clientX, clientY }: MouseEvent) =>
    first !== undefined &&
    detail === 1 &&
    timeStamp < first.timeStamp + SECOND_PRESS_MS &&
    Math.hypot(clientX - first.clientX, clientY - first.clientY) < reach
  // What opens as soon as the pointer is down is there before the rest of the first press.
  const isFirst = ({ type, timeStamp }: MouseEvent) =>
    type === 'mousedown' && first !== undefined && timeStamp <= first.timeStamp
  // A click only comes once the button is let go, which may be late: what counts is when it was pressed.
  let isHeld = false
  const ignore = (event: MouseEvent) => {
    if (isFirst(event)) return
    const isClick = event.type === 'click'
    const isSecond = event.detail > 1 || (isClick ? isHeld && event.detail > 0 : isTrembling(event))
    isHeld = isSecond && !isClick
    if (isSecond) {
      event.preventDefault()
      event.stopPropagation()
    }
    // The system counts from one again: the double click is over. The click of the first press may still come.
    else if (!isClick) for (const press of presses) window.removeEventListener(press, ignore, true)
  }
  for (const press of presses) window.addEventListener(press, ignore, true)
}
