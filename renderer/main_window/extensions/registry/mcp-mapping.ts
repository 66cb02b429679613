import type { ExtensionRegistration, McpRegistryServerRequest } from '#shared/cloud'
import { MAX_MCP_DESCRIPTION_LENGTH, type McpServer, type McpServerCreateInput } from '#shared/extensions'
import { isRecord } from '#shared/lib'
import { presentationOf, type ShareMetadata } from './publishing.ts'

const transports = { http: 'Http', sse: 'Sse', stdio: 'Stdio' } as const
const authTypes = { none: 'None', apiKey: 'ApiKey', oauth: 'OAuth', headers: 'Custom' } as const

const keyOf = <Key extends string>(names: Readonly<Record<Key, string>>, name: unknown): Key | undefined =>
  (Object.keys(names) as Key[]).find((key) => names[key] === name)

/** What the registry is told of a sign-in: never a key, nor the value of a header. */
const authConfigOf = (server: McpServer): string | undefined => {
  const { authType, headers = {}, secretHeaderKeys = [] } = server
  const headerNames = [...new Set([...Object.keys(headers), ...secretHeaderKeys])]
  const { apiKeyHeaderName, apiKeyPrefix } = server
  const { oauthClientId, oauthScopes, oauthDiscoveryUrl, oauthAuthorizationUrl, oauthTokenUrl } = server
  const { oauthRedirectType, oauthLocalhostPort } = server
  const config = {
    ...(authType === 'apiKey' && { apiKeyHeaderName, apiKeyPrefix }),
    ...(authType === 'oauth' && {
      oauthClientId,
      oauthScopes,
      oauthDiscoveryUrl,
      oauthAuthorizationUrl,
      oauthTokenUrl,
      oauthRedirectType,
      ...(oauthRedirectType === 'localhost' && { oauthLocalhostPort }),
    }),
    ...(headerNames.length > 0 && { headerNames }),
  }
  return Object.keys(config).length > 0 ? JSON.stringify(config) : undefined
}

/** How a connector is told to the registry. Environment values aren't, as most of them are keys. */
export const localToUpdateRequest = (
  server: McpServer,
  presentation: ShareMetadata,
): McpRegistryServerRequest => ({
  ...presentationOf(server.name, presentation),
  transportType: transports[server.transport],
  authType: authTypes[server.authType],
  ...(server.transport === 'stdio'
    ? { command: server.command, commandArgs: [...(server.args ?? [])] }
    : { serverUrl: server.url, authConfigJson: authConfigOf(server) }),
})

const parsed = (json: string | null | undefined): Readonly<Record<string, unknown>> => {
  try {
    const config: unknown = JSON.parse(json ?? '')
    return isRecord(config) ? config : {}
  } catch {
    return {}
  }
}

const textsOf = (value: unknown): readonly string[] =>
  Array.isArray(value) ? value.filter((one) => typeof one === 'string') : []

/** A connector as it is set up on this computer, where its keys and the values of its headers are still missing. */
export const registrationToCreateInput = (entry: ExtensionRegistration): McpServerCreateInput => {
  const config = parsed(entry.authConfigJson)
  const text = (key: string) => {
    const value = config[key]
    return typeof value === 'string' ? value : undefined
  }
  const port = config.oauthLocalhostPort
  const headerNames = textsOf(config.headerNames)
  const redirectType = text('oauthRedirectType')
  return {
    name: entry.name,
    description: (entry.description || entry.shortDescription || '').slice(0, MAX_MCP_DESCRIPTION_LENGTH),
    transport: keyOf(transports, entry.transportType) ?? 'http',
    authType: keyOf(authTypes, entry.authType) ?? 'none',
    command: entry.command ?? undefined,
    args: entry.commandArgs ?? undefined,
    url: entry.serverUrl ?? undefined,
    headers: headerNames.length > 0 ? Object.fromEntries(headerNames.map((name) => [name, ''])) : undefined,
    apiKeyHeaderName: text('apiKeyHeaderName'),
    apiKeyPrefix: text('apiKeyPrefix'),
    oauthClientId: text('oauthClientId'),
    oauthScopes: config.oauthScopes ? textsOf(config.oauthScopes) : undefined,
    oauthDiscoveryUrl: text('oauthDiscoveryUrl'),
    oauthAuthorizationUrl: text('oauthAuthorizationUrl'),
    oauthTokenUrl: text('oauthTokenUrl'),
    oauthRedirectType:
      redirectType === 'localhost' || redirectType === 'appCallback' ? redirectType : undefined,
    oauthLocalhostPort: typeof port === 'number' ? port : undefined,
    activation: 'manual',
    requireApproval: true,
  }
}
