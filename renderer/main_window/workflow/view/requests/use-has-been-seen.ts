import { useEffect, useState } from 'react'

/** Nobody has read a card sooner. */
const READING_MS = 700
/** The time for people who read on by presses: they notice later that the button has changed. */
const STOPPING_MS = 1200

/**
 * Whether something has been shown so long that a press can be meant for it, not for what stood there before. Until
 * `isWhole`, more of it is still to be read.
 */
export const useHasBeenSeen = (isWhole = true): boolean => {
  const [hasBeenSeen, setHasBeenSeen] = useState(false)
  const [limitMs, setLimitMs] = useState(READING_MS)
  useEffect(() => {
    if (!isWhole) {
      setLimitMs(STOPPING_MS)
      return
    }
    const timer = setTimeout(() => setHasBeenSeen(true), limitMs)
    return () => {
      clearTimeout(timer)
      setHasBeenSeen(false)
    }
  }, [isWhole, limitMs])
  return hasBeenSeen
}
