import type { ToolRunner } from '#main/node'

/** The computer's real system, whatever the product calls it: these answers describe the machine itself. */
export interface System {
  readonly platform: NodeJS.Platform
  readonly env: Partial<Record<string, string>>
  readonly hostName: string
  readonly run: ToolRunner
  /** Fails when there is no such file. */
  readonly readText: (path: string) => Promise<string>
  readonly listFolder: (path: string) => Promise<readonly string[]>
}

/** The trimmed text, or nothing when there is none or it can't be had. */
export const textOf = async (source: Promise<string>): Promise<string | undefined> =>
  (await source.catch(() => '')).trim() || undefined

/** Arguments with which PowerShell runs a script, whatever characters stand in it. */
export const powerShell = (script: string): string[] => [
  '-NoProfile',
  '-NonInteractive',
  '-EncodedCommand',
  Buffer.from(script, 'utf16le').toString('base64'),
]
