import { homedir } from 'node:os'
import { LIB_VERSION } from '#shared/build'
import { createLogger } from './logger.ts'

export interface Problem {
  /** The same for every occurrence of this problem, where it has one. */
  readonly id?: string
  readonly message: string
  readonly level?: 'warning' | 'error'
  readonly error?: unknown
  /** What helps to understand it: never an address with its query, a text of the user or a token. */
  readonly extra?: Readonly<Record<string, string | number | boolean | null>>
}

const SEND_TIMEOUT_MS = 10_000
const logger = createLogger('[Problem]:')
let endpoint: string | null = null

/** From now on problems go to this address as well; without one they are only logged. */
export const sendProblemsTo = (url: string | null): void => {
  endpoint = url
}

/** Paths below the home folder name the person who uses the computer. */
const withoutHome = (text: string): string => text.replaceAll(homedir(), '~')

const describe = (error: unknown): { name: string; message: string; stack?: string } => {
  if (!(error instanceof Error)) return { name: typeof error, message: withoutHome(String(error)) }
  const { name, message, stack } = error
  return { name, message: withoutHome(message), ...(stack && { stack: withoutHome(stack) }) }
}

/** Tells the crash reporter. It never throws and nobody waits for it. */
export const reportProblem = ({ level = 'error', error, ...problem }: Problem): void => {
  const write = level === 'error' ? logger.error : logger.warn
  write(problem.message, ...(problem.extra ? [problem.extra] : []), ...(error === undefined ? [] : [error]))
  if (endpoint === null) return
  const extra = Object.entries(problem.extra ?? {}).map(([name, value]) => [
    name,
    typeof value === 'string' ? withoutHome(value) : value,
  ])
  const report = {
    ...problem,
    ...(problem.extra && { extra: Object.fromEntries(extra) }),
    level,
    ...(error !== undefined && { error: describe(error) }),
    version: LIB_VERSION,
    platform: process.platform,
    time: new Date().toISOString(),
  }
  fetch(endpoint, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(report),
    signal: AbortSignal.timeout(SEND_TIMEOUT_MS),
  }).catch((failure: unknown) => logger.debug('Could not send a report', failure))
}
