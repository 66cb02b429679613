import { fetchOutside } from '../network/index.ts'
import { type CrashService, crashServiceAt, type Report, requestFor } from './crash-service.ts'
import { createLogger } from './logger.ts'

/**
 * With an `id` that is the same for every occurrence, where it has one. What helps to understand it is never an
 * address with its query, a text of the user or a token.
 */
export type Problem = Omit<Report, 'level'> & Partial<Pick<Report, 'level'>>

const SEND_TIMEOUT_MS = 10_000
const logger = createLogger('[Problem]:')
let service: CrashService | null = null

/** From now on problems go to the service at this address as well; without one they are only logged. */
export const sendProblemsTo = (address: string | null): CrashService | null => {
  service = address === null ? null : crashServiceAt(address)
  if (address !== null && !service)
    logger.warn('Problems are only logged: the address for them names no project with its public key')
  return service
}

/** Tells the crash reporter. It never throws and nobody waits for it. */
export const reportProblem = ({ level = 'error', ...problem }: Problem): void => {
  const { message, extra, error } = problem
  const write = level === 'error' ? logger.error : logger.warn
  write(message, ...(extra ? [extra] : []), ...(error === undefined ? [] : [error]))
  if (!service) return
  fetchOutside(service.problemsUrl, {
    ...requestFor(service, { ...problem, level }),
    signal: AbortSignal.timeout(SEND_TIMEOUT_MS),
  }).catch((failure: unknown) => logger.debug('Could not send a report', failure))
}
