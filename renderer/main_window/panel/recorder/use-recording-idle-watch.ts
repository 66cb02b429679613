import { useCallback, useEffect, useRef, useState } from 'react'

const WARNING_MS = 30_000
const STOP_MS = 60_000

interface IdleWatchOptions {
  readonly active: boolean
  readonly startedAtEpochMs: number
  readonly lastInputAtEpochMs: number
  readonly getLastSpeechAtEpochMs: () => number
  /** Called once for each recording. */
  readonly onAutoStop: () => void
}

interface IdleWatch {
  readonly isIdle: boolean
  readonly secondsUntilAutoStop: number
  /** The person is still there. */
  readonly noteActivity: () => void
}

/** The person is there, or nothing is recorded. */
export const awake = { isIdle: false, secondsUntilAutoStop: 0 }

/** Ends a recording that somebody has forgotten, and warns before it does. */
export const useRecordingIdleWatch = ({ active, ...options }: IdleWatchOptions): IdleWatch => {
  const latest = useRef(options)
  latest.current = options
  const notedAt = useRef(0)
  const [watch, setWatch] = useState(awake)

  useEffect(() => {
    if (!active) return
    notedAt.current = 0
    let hasFired = false
    const look = () => {
      const { startedAtEpochMs, lastInputAtEpochMs, getLastSpeechAtEpochMs, onAutoStop } = latest.current
      const last = Math.max(notedAt.current, startedAtEpochMs, lastInputAtEpochMs, getLastSpeechAtEpochMs())
      if (last === 0 || hasFired) return
      const quietMs = Date.now() - last
      const isIdle = quietMs >= WARNING_MS && quietMs < STOP_MS
      setWatch(isIdle ? { isIdle, secondsUntilAutoStop: Math.ceil((STOP_MS - quietMs) / 1000) } : awake)
      if (quietMs < STOP_MS) return
      hasFired = true
      onAutoStop()
    }
    look()
    const timer = setInterval(look, 1000)
    return () => {
      clearInterval(timer)
      setWatch(awake)
    }
  }, [active])

  const noteActivity = useCallback(() => {
    notedAt.current = Date.now()
    setWatch(awake)
  }, [])
  return { ...watch, noteActivity }
}
