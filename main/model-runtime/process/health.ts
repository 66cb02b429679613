import type { Clock } from '#shared/lib'

/** How long the answer to a question that costs nothing may take. */
const TIMEOUT_MS = 5000
const INTERVAL_MS = 250

export const wait = (clock: Clock, ms: number): Promise<void> =>
  new Promise((resolve) => clock.after(ms, resolve))

/** Servers answer this also while they work. */
export const isHealthy = async (url: string): Promise<boolean> => {
  try {
    const response = await fetch(`${url}/health`, { signal: AbortSignal.timeout(TIMEOUT_MS) })
    return response.ok && ((await response.json()) as { status?: unknown }).status === 'ok'
  } catch {
    return false
  }
}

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
