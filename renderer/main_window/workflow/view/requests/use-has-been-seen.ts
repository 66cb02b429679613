import { useEffect, useState } from 'react'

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
