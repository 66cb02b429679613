import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { inspect } from 'node:util'
import { withoutSecrets } from './without-secrets.ts'

/** Tells a worker where the log is. */
const VARIABLE = 'NORVANTA_LOG_FILE'
const MOST_BYTES = 4 * 1024 * 1024
/** Longer texts are answers of others, and say nothing in a log. */
const LONGEST_PART = 10_000

let file: string | null = null

/**
 * An error by its words alone: libraries hang whole requests on theirs, with everything that somebody signed in
 * with.
 */
const describeError = (error: Error): string => {
  const { name, message, stack, cause } = error
  const text = stack?.includes(message) ? stack : `${name}: ${message}`
  return cause instanceof Error ? `${text}\n  because of ${describeError(cause)}` : text
}

const describe = (part: unknown): string => {
  if (typeof part === 'string') return part
  return part instanceof Error ? describeError(part) : inspect(part, { depth: 3, breakLength: 200 })
}

/** The former half of the log makes room for the next one. */
const rotate = (path: string): void => {
  const size = statSync(path, { throwIfNoEntry: false })?.size ?? 0
  if (size > MOST_BYTES) renameSync(path, path.replace(/\.log$/, '.old.log'))
}

/** Adds a line to the log, where there is one. It is there at once, as the process may be about to crash. */
export const writeToLogFile = (level: string, parts: readonly unknown[]): void => {
  if (file === null) return
  const text = withoutSecrets(parts.map((part) => describe(part).slice(0, LONGEST_PART)).join(' '))
  try {
    rotate(file)
    appendFileSync(file, `${new Date().toISOString()} ${level} ${text}\n`)
  } catch {
    // A full disk, or another process that is just putting the file aside: the work matters more than its log.
  }
}

/** From now on everything that is logged also stands in a file of this folder. */
export const keepLogIn = (folder: string): void => {
  try {
    mkdirSync(folder, { recursive: true })
  } catch (error) {
    console.error('[Log]: There is no folder for it:', error)
    return
  }
  file = join(folder, 'norvanta.log')
}

/** What a worker needs to write into the same file. */
export const logEnvironment = (): Readonly<Record<string, string>> =>
  file === null ? {} : { [VARIABLE]: file }

const { [VARIABLE]: given } = process.env
if (given) {
  // Programs that a worker starts have no business with it.
  delete process.env[VARIABLE]
  file = given
  process.on('uncaughtExceptionMonitor', (error) => writeToLogFile('error', ['[Worker]:', error]))
}
