/** The port on which other programs find the assistant, unless it is taken. */
export const AUTOMATE_HTTP_SERVER_PORT = 4317

/** In Norvanta's own folder, for the files of runs that other programs ask for. The rest there is closed to them. */
export const AUTOMATE_WORKSPACE = 'automate-http-workspace'

/** The server through which other programs ask the assistant, as its page shows it. */
export interface AutomateServerState {
  readonly enabled: boolean
  readonly endpoint: string
  readonly port: number
  /** The port that is tried first. */
  readonly preferredPort: number
  readonly running: boolean
  readonly secureStorageAvailable: boolean
  /** The access key. Whoever has it can do what the person can. */
  readonly token: string
  /** For people. */
  readonly error?: string
}
