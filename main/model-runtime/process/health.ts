import { isHealthy } from '#main/node'
import type { Clock } from '#shared/lib'

const INTERVAL_MS = 250

export const wait = (clock: Clock, ms: number): Promise<void> =>
  new Promise((resolve) => clock.after(ms, resolve))

/** False when the server isn't ready in time; it ends early when nobody waits any more. */
export const waitForHealth = async (
  url: string,
  clock: Clock,
  timeoutMs: number,
  isOver: () => boolean,
): Promise<boolean> => {
  const deadline = clock.now() + timeoutMs
  while (!isOver()) {
    if (await isHealthy(url)) return true
    if (clock.now() >= deadline) return false
    await wait(clock, INTERVAL_MS)
  }
  return false
}
