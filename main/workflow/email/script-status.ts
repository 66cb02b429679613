import { isRecord } from '#shared/lib'

/** What a script says of itself, in a line of its own. */
export interface ScriptStatus {
  readonly status: string
  readonly reason?: string
  readonly code?: number
}

/** Reads the last line; null when it is none of these, or isn't whole yet. */
export const readScriptStatus = (output: string): ScriptStatus | null => {
  const last = output.trim().split(/\r?\n/).at(-1) ?? ''
  try {
    const told: unknown = JSON.parse(last)
    return isRecord(told) && typeof told.status === 'string' ? (told as unknown as ScriptStatus) : null
  } catch {
    return null
  }
}
