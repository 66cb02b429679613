import { isHealthy } from '#main/node'
import { type Clock, wait } from '#shared/lib'

const INTERVAL_MS = 250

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
