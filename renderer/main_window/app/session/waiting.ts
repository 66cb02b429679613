/**
 * When the person began to look at a splash. The session and the account are loaded one after the other,
 * but people wait only once, so both share one limit.
 */
let since: number | null = null

export const startWaiting = (): void => {
  since = performance.now()
}

/** Whoever takes it ends the wait. */
export const takeWaitingSince = (): number => {
  const start = since ?? performance.now()
  since = null
  return start
}
