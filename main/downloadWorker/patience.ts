import { isNetworkError } from '#shared/models'

/** What to do after a failure; after the last attempt the download has failed. */
interface NextTry {
  readonly attempt: number
  readonly attempts: number
  readonly delayMs: number
}

/** Told of each failure. */
export type Patience = (error: Error) => NextTry

const ATTEMPTS = 5
const FIRST_PAUSE_MS = 2000
const LONGEST_PAUSE_MS = 30_000

/** For downloads that somebody looks at, and can start again. */
export const usualPatience = (firstPauseMs = FIRST_PAUSE_MS): Patience => {
  let attempt = 0
  return () => {
    attempt++
    const delayMs = Math.min(firstPauseMs * 2 ** (attempt - 1), LONGEST_PAUSE_MS)
    return { attempt, attempts: ATTEMPTS, delayMs }
  }
}

const NETWORK_WAITS = 15
const OTHER_ATTEMPTS = 6

/** Waits minutes for a network that is gone, and isn't as patient with a server that fails. */
export const longPatience = (): Patience => {
  let waits = 0
  let failures = 0
  return ({ message }) => {
    if (isNetworkError(message) || /ECONNRESET|EAI_AGAIN/.test(message)) {
      waits++
      return { attempt: waits, attempts: NETWORK_WAITS + 1, delayMs: Math.min(5000 * waits, 30_000) }
    }
    failures++
    return {
      attempt: failures,
      attempts: OTHER_ATTEMPTS,
      delayMs: Math.min(3000 * 2 ** (failures - 1), 60_000),
    }
  }
}
