import { type PointerEvent, useEffect, useRef, useState } from 'react'

/** A pointer that only passes by opens nothing, and one that slips off for a moment closes nothing. */
const OPEN_MS = 150
const CLOSE_MS = 300

/**
 * How the account menu opens: by a press, until it is closed again, or by pointing, for as long as the
 * pointer stays.
 */
export const useMenuOpening = () => {
  const [opened, setOpened] = useState<'pointed' | 'pressed' | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const later = (change: () => void, delayMs: number) => {
    clearTimeout(timer.current)
    timer.current = setTimeout(change, delayMs)
  }
  useEffect(() => () => clearTimeout(timer.current), [])

  const set = (how: typeof opened) => {
    clearTimeout(timer.current)
    setOpened(how)
  }
  return {
    opened,
    press: () => set(opened === 'pressed' ? null : 'pressed'),
    close: () => set(null),
    point: ({ pointerType }: PointerEvent) => {
      if (pointerType === 'mouse') later(() => setOpened((how) => how ?? 'pointed'), opened ? 0 : OPEN_MS)
    },
    /** Somebody who uses what is inside keeps it open, wherever the pointer is. */
    leave: (isInUse: () => boolean) =>
      later(() => setOpened((how) => (how === 'pointed' && !isInUse() ? null : how)), CLOSE_MS),
  }
}
