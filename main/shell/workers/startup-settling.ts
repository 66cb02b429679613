import { type Clock, systemClock } from '#shared/lib'

const STARTUP_SETTLE_MS = 90_000

/**
 * Does what can wait once the application has been running for a while, so that it doesn't slow the start down.
 * Returns the function that prevents it.
 */
export const runAfterStartupSettles = (
  work: () => void,
  uptimeSeconds = process.uptime(),
  clock: Clock = systemClock,
): (() => void) => {
  const remaining = STARTUP_SETTLE_MS - 1000 * uptimeSeconds
  if (remaining > 0) return clock.after(remaining, work)
  work()
  return () => undefined
}
