import type { PublicConfig } from '#shared/config'

/**
 * What a page of the interface is told when it loads. These values travel on a command line that
 * other programs can read, so no secret may ever stand here.
 */
export interface PageValues {
  readonly config: PublicConfig
  readonly IsPackaged: boolean
  readonly IsDebugMode: boolean
  /** This build reports nothing about its use. */
  readonly isAnalyticsDisabled: boolean
  /** The system as the product names it. */
  readonly processOS: 'Windows' | 'MacOS' | 'generic'
  readonly pathSeparator: '/' | '\\'
  /** Its settings were renamed over time; null on other systems. */
  readonly macOSMajorVersion: number | null
}

/** The page's only way out of its sandbox: `window.norvanta`, absent on every page but our own. */
export interface Bridge {
  readonly page: PageValues
  invoke(channel: string, ...args: unknown[]): Promise<unknown>
  send(channel: string, ...args: unknown[]): void
  /** Calls the listener with the first argument of each message; returns the function that removes it. */
  on(channel: string, listener: (payload: unknown) => void): () => void
  /** Where a file lies that was dropped on the page or chosen there; empty when it lies nowhere. */
  pathOf(file: unknown): string
}
