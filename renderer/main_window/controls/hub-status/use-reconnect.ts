import { useEffect, useRef, useState } from 'react'
import { publish } from '#shared/events'

const PENDING_MS = 10_000

/** Has the hub connected anew, but not again while that may still succeed. */
export const useReconnect = (): { isPending: boolean; reconnect(): void } => {
  const [isPending, setIsPending] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const reconnect = () => {
    if (isPending) return
    publish('force-reconnect')
    setIsPending(true)
    timer.current = setTimeout(() => setIsPending(false), PENDING_MS)
  }
  return { isPending, reconnect }
}
