/** What Node's `path` has for one system. It is handed in, since windows have no Node. */
export interface PathRules {
  readonly sep: string
  isAbsolute(path: string): boolean
  normalize(path: string): string
  resolve(...parts: string[]): string
  join(...parts: string[]): string
  relative(from: string, to: string): string
  dirname(path: string): string
}

/** The computer whose files are meant. */
export interface Computer {
  readonly path: PathRules
  /** The home folder of the person. */
  readonly home: string
  /** As `process.platform` names it. */
  readonly platform: string
  /** Of Windows, such as "C:". */
  readonly systemDrive?: string | undefined
}

/** Where the agent's tools may go, as the person's settings or the run's project say. */
export interface ScopeContext {
  readonly workspaceFolderPath: string | null
  /** Has an effect only while there is a workspace folder. */
  readonly restrictToFolder: boolean
  /** For new files that are given without a folder. */
  readonly newFileFolderPath: string | null
}
