import { useEffect, useState } from 'react'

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

/** Nobody has read a card sooner. */
const READING_MS = 700

/** Whether something has been shown so long that a press can be meant for it, not for what stood there before. */
export const useHasBeenSeen = (): boolean => {
  const [hasBeenSeen, setHasBeenSeen] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setHasBeenSeen(true), READING_MS)
    return () => clearTimeout(timer)
  }, [])
  return hasBeenSeen
}
