import { IsDebugMode } from './debug-mode.ts'
import { writeToLogFile } from './log-file.ts'

type Write = (...parts: unknown[]) => void

export interface Logger {
  readonly log: Write
  readonly info: Write
  readonly warn: Write
  readonly error: Write
  /** Only written while the desktop framework's own logging is on. */
  readonly debug: Write
}

/**
 * Log lines that begin with the tag, given as it stands in the line: "[WINDOWS]:". Nothing that a person
 * typed, said or signed in with belongs into a log.
 */
export const createLogger = (tag: string): Logger => {
  const writeAs =
    (level: 'log' | 'info' | 'warn' | 'error'): Write =>
    (...parts) => {
      console[level](tag, ...parts)
      writeToLogFile(level === 'log' ? 'info' : level, [tag, ...parts])
    }
  return {
    log: writeAs('log'),
    info: writeAs('info'),
    warn: writeAs('warn'),
    error: writeAs('error'),
    debug: (...parts) => {
      if (IsDebugMode) console.debug(tag, ...parts)
    },
  }
}
