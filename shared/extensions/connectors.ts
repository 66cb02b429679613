import type { Activation } from './skills.ts'

export const DEFAULT_MCP_ACTIVATION = 'manual'
export const MAX_MCP_DESCRIPTION_LENGTH = 1024
export const MCP_TOOL_NAME_PREFIX = 'mcp'
export const DEFAULT_MCP_OAUTH_LOCALHOST_PORT = 47_821
export const MCP_OAUTH_REDIRECT_PATH = 'mcp/callback'

export type McpTransport = 'stdio' | 'http' | 'sse'
export type McpAuthType = 'none' | 'apiKey' | 'oauth' | 'headers'
/** How the answer of a sign-in comes back: by a page of the cloud that opens Norvanta, or by an address of this computer. */
export type McpOauthRedirectType = 'appCallback' | 'localhost'

/** A tool of a server, as the last connection found it. */
export interface McpToolSummary {
  readonly name: string
  readonly description: string
  readonly tokenEstimate: number
}

/** Settings of a server that people can change. */
interface McpServerSettings {
  readonly description: string
  readonly transport: McpTransport
  /** For "stdio": the program with its arguments. */
  readonly command?: string
  readonly args?: readonly string[]
  /** Values to add to its environment. They are kept as secrets, and `secretEnvKeys` tells which there are. */
  readonly env?: Readonly<Record<string, string>>
  /** For "http" and "sse": the address, and what isn't secret of its headers. */
  readonly url?: string
  readonly headers?: Readonly<Record<string, string>>
  readonly apiKeyHeaderName?: string
  readonly apiKeyPrefix?: string
  readonly oauthClientId?: string
  readonly oauthScopes?: readonly string[]
  readonly oauthDiscoveryUrl?: string
  readonly oauthAuthorizationUrl?: string
  readonly oauthTokenUrl?: string
  readonly oauthRedirectType?: McpOauthRedirectType
  readonly oauthLocalhostPort?: number
  /** Tools that the assistant must not use, by their own names. */
  readonly disabledTools?: readonly string[]
}

export interface McpServerCreateInput extends McpServerSettings {
  readonly name: string
  readonly authType?: McpAuthType
  readonly activation?: Activation
  readonly requireApproval?: boolean
}

/** What the registry knows of a server: how it is reached, without anything that is only the person's. */
export type McpRegistrySettings = Omit<
  McpServerCreateInput,
  'name' | 'env' | 'activation' | 'requireApproval' | 'disabledTools'
>

/** Changes of a server. Fields that are left out stay as they are. */
export interface McpServerUpdate extends Partial<McpServerCreateInput> {
  readonly id: string
  readonly enabled?: boolean
}

/** One server that the assistant may use, as it is stored. Nothing secret stands in it. */
export interface McpServerRegistration extends McpServerSettings {
  /** The name of its file. It never changes. */
  readonly id: string
  /** The server's part in the names of its tools. */
  readonly name: string
  readonly authType: McpAuthType
  readonly enabled: boolean
  readonly activation: Activation
  /** The person is asked before each call of its tools. */
  readonly requireApproval: boolean
  readonly cachedTools: readonly McpToolSummary[]
  readonly connectionStatus: 'unknown' | 'ok' | 'error'
  readonly lastError?: string
  /** In milliseconds since 1970, as the other times. */
  readonly lastConnectedAt?: number
  readonly source: 'user' | 'organization' | 'marketplace'
  /** Its title in the registry, until the person gives it another name. */
  readonly displayName?: string
  readonly remoteId?: string
  /** The person's own entry in the registry, where they have shared somebody else's server. */
  readonly sharedId?: string
  readonly remoteVersion?: string | number
  readonly organizationId?: string
  readonly isOfficial?: boolean
  /** As the registry last gave them. Whatever is another one now the person has changed. */
  readonly registrySettings?: McpRegistrySettings
  readonly createdAt: number
  readonly updatedAt: number
}

/** A server as windows get it: with which secrets there are, and none of them. */
export interface McpServer extends McpServerRegistration {
  readonly hasApiKey: boolean
  readonly hasOauthClientSecret: boolean
  readonly oauthConnected: boolean
  readonly secretHeaderKeys?: readonly string[]
  readonly secretEnvKeys?: readonly string[]
  /** What goes on with it now: its connection is tested, or the person signs in with their browser. */
  readonly busy?: 'test' | 'signIn'
}

export type McpSecretKind = 'apiKey' | 'oauthClientSecret' | 'header' | 'env'

export interface McpConnectionResult {
  readonly status: 'ok' | 'error'
  readonly tools: readonly McpToolSummary[]
  readonly error?: string
}

/** How to reach a server now, with its secrets. It never goes to the disk or to a window. */
export interface ResolvedMcpConnection {
  readonly serverId: string
  readonly serverKey: string
  readonly serverName: string
  readonly transport: McpTransport
  readonly requireApproval: boolean
  readonly disabledTools?: readonly string[]
  readonly command?: string
  readonly args?: readonly string[]
  readonly env?: Readonly<Record<string, string>>
  readonly url?: string
  readonly headers?: Readonly<Record<string, string>>
  /** The person has signed in to it: a token comes with each request. */
  readonly isSignedIn?: boolean
  /** Secrets of the connection, which nobody may read wherever the server quotes them. */
  readonly secrets: readonly string[]
}

/** What ties a server to its entry in the registry. A field that is left out stays as it is stored. */
export type McpRemoteMeta = Partial<
  Pick<
    McpServerRegistration,
    'displayName' | 'remoteId' | 'sharedId' | 'remoteVersion' | 'organizationId' | 'isOfficial' | 'source'
  >
>
