import { systemClock, together } from '#shared/lib'

/** What people press with who don't use their hands. */
export type WayIn = 'voice' | 'face'

interface Press {
  readonly by: WayIn
  /** The pointer was there and clicked, as a hand does. Else something was pressed by its name. */
  readonly isClick: boolean
  /** Infinite while it is still looked for. */
  readonly at: number
}

/** A busy page hears late of a press. */
const LATE_PRESS_MS = 1500
let last: Press | null = null

const note = (by: WayIn, isClick: boolean, at = systemClock.now()) => {
  last = { by, isClick, at }
}

/** Somebody has said what clicks where the pointer is, or made the face for it. */
export const noteClick = (by: WayIn): void => note(by, true)

/** Somebody has a control pressed by its name or number, until the function is called that this returns. */
export const notePressByName = (): (() => void) => {
  note('voice', false, Number.POSITIVE_INFINITY)
  const press = last
  return () => {
    if (last === press) note('voice', false)
  }
}

/** With what the last press was made, if that wasn't a hand and isn't long ago. */
export const pressedBy = (withinMs = LATE_PRESS_MS): WayIn | null =>
  last && systemClock.now() - last.at < withinMs ? last.by : null

const noteHand = ({ type, detail }: UIEvent) => {
  // A press by name looks like one with the mouse, except that this counts no clicks.
  if (last && !last.isClick && (type === 'keydown' || detail > 0)) last = null
}

/** Whoever presses something in this window with a hand means it, however soon after they spoke. */
export const followHands = (): (() => void) =>
  together(
    ...(['keydown', 'mousedown'] as const).map((press) => {
      window.addEventListener(press, noteHand, true)
      return () => window.removeEventListener(press, noteHand, true)
    }),
  )
