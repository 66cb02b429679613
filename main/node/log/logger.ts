import { IsDebugMode } from './debug-mode.ts'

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
export const createLogger = (tag: string): Logger => ({
  log: (...parts) => console.log(tag, ...parts),
  info: (...parts) => console.info(tag, ...parts),
  warn: (...parts) => console.warn(tag, ...parts),
  error: (...parts) => console.error(tag, ...parts),
  debug: (...parts) => {
    if (IsDebugMode) console.debug(tag, ...parts)
  },
})
