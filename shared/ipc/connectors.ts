import type {
  McpConnectionResult,
  McpRemoteMeta,
  McpSecretKind,
  McpServer,
  McpServerCreateInput,
  McpServerUpdate,
} from '#shared/extensions'

/**
 * All of them concern the servers of the user who is signed in now. Secrets only go one way: windows set them and
 * hear which ones there are.
 */
interface ConnectorRequests {
  /** Lists the connectors: those that are switched on first, then by their names. */
  'connectors-list': () => readonly McpServer[]
  'connectors-create': (input: McpServerCreateInput) => McpServer
  'connectors-update': (change: McpServerUpdate) => McpServer
  'connectors-delete': (id: string) => void
  'connectors-disable': (ids: readonly string[]) => void
  'connectors-set-require-approval': (id: string, requireApproval: boolean) => McpServer
  'connectors-set-disabled-tools': (id: string, disabledTools: readonly string[]) => McpServer
  /** How much the model can hold, in tokens, to compare the tools of a server with. */
  'connectors-context-window': () => number
  /** The name is that of the header or the environment variable; other kinds have none. */
  'connectors-set-secret': (
    id: string,
    kind: McpSecretKind,
    name: string | undefined,
    value: string,
  ) => McpServer
  'connectors-clear-secret': (id: string, kind: McpSecretKind, name?: string) => McpServer
  /** Stores the client's credentials. Empty ones change nothing. */
  'connectors-set-oauth-client': (
    id: string,
    client: { readonly clientId?: string; readonly clientSecret?: string },
  ) => McpServer
  /** Connects to the server and notes its tools. A failure is a result like any other. */
  'connectors-test': (id: string) => McpConnectionResult
  /** Answers once the person has signed in with their browser. Another one for the same server ends the first. */
  'connectors-sign-in': (id: string) => McpServer
  /** Ends the wait for the person's browser. The sign-in that waited fails. */
  'connectors-cancel-sign-in': (id: string) => void
  'connectors-sign-out': (id: string) => McpServer
  /** Adds a server of the registry, or refreshes the one that has the same `remoteId`. */
  'connectors-import-registration': (input: McpServerCreateInput, meta: McpRemoteMeta) => McpServer
  'connectors-set-remote-meta': (id: string, meta: McpRemoteMeta) => McpServer
}

interface ConnectorMessagesToWindows {
  /** The connectors have changed: who shows them lists them again. */
  'connectors-changed': () => void
}

export interface ConnectorChannels {
  requests: ConnectorRequests
  toWindows: ConnectorMessagesToWindows
}
