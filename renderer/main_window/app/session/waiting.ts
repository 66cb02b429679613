/**
 * When the person began to look at a splash. The page, the session and the account load one after the
 * other, but people wait only once, so all of them share one limit.
 */
let since: number | null = null

/** A wait that has begun goes on. */
export const startWaiting = (at = performance.now()): void => {
  since ??= at
}

export const stopWaiting = (): void => {
  since = null
}

/** Whoever takes it sees to it that the wait ends. */
export const takeWaitingSince = (): number => {
  const start = since ?? performance.now()
  stopWaiting()
  return start
}
