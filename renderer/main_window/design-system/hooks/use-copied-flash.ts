import { useCallback, useEffect, useRef, useState } from 'react'

/** True for a while after each `flash()`: says "done" where a thing was done, and takes it back by itself. */
export const useCopiedFlash = (durationMs = 2000): [copied: boolean, flash: (done?: boolean) => void] => {
  const [copied, setCopied] = useState(false)
  const reset = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(reset.current), [])

  const flash = useCallback(
    (done = true) => {
      if (!done) return
      clearTimeout(reset.current)
      setCopied(true)
      reset.current = setTimeout(() => setCopied(false), durationMs)
    },
    [durationMs],
  )
  return [copied, flash]
}
