import {
  DEFAULT_MCP_OAUTH_LOCALHOST_PORT,
  MAX_MCP_DESCRIPTION_LENGTH,
  type McpServer,
  type McpServerCreateInput,
  validateMcpOauthLocalhostPort,
  validateTransportConfig,
} from '#shared/extensions'
import { nameToSave } from '../../name-to-save.ts'
import { joinArguments, splitArguments } from './command-line.ts'

/** A value that nobody may read, such as a key that a program finds in its environment. */
export interface DraftSecret {
  readonly name: string
  /** The value that the person has written now. A stored one never comes back here. */
  readonly value: string
  readonly isStored: boolean
  /** The server asks for it, however it lets the person in. */
  readonly isWanted?: boolean
}

export interface DraftSecrets {
  readonly fields: readonly DraftSecret[]
  /** The name of one that the person is about to add. */
  readonly added: string
}

/** A server as it stands in the editor. */
export interface ConnectorDraft
  extends Required<
    Pick<
      McpServerCreateInput,
      | 'name'
      | 'description'
      | 'transport'
      | 'command'
      | 'url'
      | 'authType'
      | 'apiKeyHeaderName'
      | 'apiKeyPrefix'
      | 'oauthClientId'
      | 'oauthDiscoveryUrl'
      | 'oauthAuthorizationUrl'
      | 'oauthTokenUrl'
      | 'oauthRedirectType'
      | 'oauthLocalhostPort'
      | 'activation'
      | 'requireApproval'
      | 'disabledTools'
    >
  > {
  /** As they are written in one line. */
  readonly args: string
  readonly oauthScopes: string
  readonly environment: DraftSecrets
  readonly headers: DraftSecrets
  readonly apiKey: string
  readonly oauthClientSecret: string
}

/**
 * Gives a new name its field. Whoever writes "KEY=value", or a header as it is sent, has its value in the field at
 * once.
 */
export const withAddedField = ({ fields, added }: DraftSecrets): DraftSecrets => {
  const [, name = '', value = ''] = /^\s*([^=:\s]*)\s*[=:]?\s*(.*?)\s*$/.exec(added) ?? []
  if (!name) return { fields, added: '' }
  const others = fields.filter((field) => field.name !== name)
  return { fields: [...others, { name, value, isStored: false }], added: '' }
}

const storedFields = (names: readonly string[] = []): readonly DraftSecret[] =>
  names.map((name) => ({ name, value: '', isStored: true }))

export const draftOf = (server?: McpServer): ConnectorDraft => ({
  name: server?.name ?? '',
  description: server?.description ?? '',
  transport: server?.transport ?? 'stdio',
  command: server?.command ?? '',
  args: joinArguments(server?.args ?? []),
  environment: { fields: storedFields(server?.secretEnvKeys), added: '' },
  url: server?.url ?? '',
  authType: server?.authType ?? 'none',
  headers: {
    fields: [
      // A server may name headers that each person has to fill in.
      ...storedFields(server?.secretHeaderKeys).map((field) => ({
        ...field,
        isWanted: field.name in (server?.headers ?? {}),
      })),
      ...Object.entries(server?.headers ?? {})
        .filter(([name]) => !server?.secretHeaderKeys?.includes(name))
        .map(([name, value]) => ({ name, value: '', isStored: value !== '', isWanted: true })),
    ],
    added: '',
  },
  apiKey: '',
  apiKeyHeaderName: server?.apiKeyHeaderName ?? 'Authorization',
  apiKeyPrefix: server?.apiKeyPrefix ?? 'Bearer ',
  oauthClientId: server?.oauthClientId ?? '',
  oauthClientSecret: '',
  oauthScopes: server?.oauthScopes?.join(' ') ?? '',
  oauthDiscoveryUrl: server?.oauthDiscoveryUrl ?? '',
  oauthAuthorizationUrl: server?.oauthAuthorizationUrl ?? '',
  oauthTokenUrl: server?.oauthTokenUrl ?? '',
  oauthRedirectType: server?.oauthRedirectType ?? 'appCallback',
  oauthLocalhostPort: server?.oauthLocalhostPort ?? DEFAULT_MCP_OAUTH_LOCALHOST_PORT,
  activation: server?.activation ?? 'manual',
  requireApproval: server?.requireApproval ?? true,
  disabledTools: server?.disabledTools ?? [],
})

/** The headers that the person can fill in: with another way to be let in, only those that the server wants. */
export const headersOf = ({
  authType,
  headers,
}: Pick<ConnectorDraft, 'authType' | 'headers'>): DraftSecrets =>
  authType === 'headers' ? headers : { fields: headers.fields.filter(({ isWanted }) => isWanted), added: '' }

const isMissing = ({ value, isStored }: DraftSecret) => !value && !isStored
const isAddress = (url: string) => validateTransportConfig({ transport: 'http', url }).valid

/** Finds mistakes that still keep the server from being saved. */
export const mistakesOf = (draft: ConnectorDraft, server?: McpServer) => {
  const { transport, authType, description } = draft
  const isProgram = transport === 'stdio'
  const signsIn = !isProgram && authType === 'oauth'
  const isWrongAddress = (url: string) => signsIn && url.trim() !== '' && !isAddress(url)
  return {
    name: !nameToSave(draft, server, 'new-connector'),
    description: !description.trim() || description.trim().length > MAX_MCP_DESCRIPTION_LENGTH,
    command: isProgram && !draft.command.trim(),
    url: !isProgram && !isAddress(draft.url),
    environment: isProgram && draft.environment.fields.some(isMissing),
    headers: !isProgram && authType === 'headers' && draft.headers.fields.some(isMissing),
    apiKey: !isProgram && authType === 'apiKey' && !draft.apiKey.trim() && !server?.hasApiKey,
    oauthDiscoveryUrl: isWrongAddress(draft.oauthDiscoveryUrl),
    oauthAuthorizationUrl: isWrongAddress(draft.oauthAuthorizationUrl),
    oauthTokenUrl: isWrongAddress(draft.oauthTokenUrl),
    oauthLocalhostPort:
      signsIn &&
      draft.oauthRedirectType === 'localhost' &&
      !validateMcpOauthLocalhostPort(draft.oauthLocalhostPort).valid,
  }
}

export type Mistakes = ReturnType<typeof mistakesOf>

/** Whether a server lets nobody in before the person has filled in a key or a header: those come with no installation. */
export const lacksKey = (server?: McpServer): boolean => {
  if (!server || server.transport === 'stdio') return false
  const draft = draftOf(server)
  return mistakesOf(draft, server).apiKey || headersOf(draft).fields.some(isMissing)
}

/** Makes the settings to be stored of a draft, apart from the secrets that have a name of their own. */
export const settingsOf = (draft: ConnectorDraft, server?: McpServer): McpServerCreateInput => {
  const { args, oauthScopes, environment, headers, apiKey, oauthClientSecret, ...settings } = draft
  const isProgram = draft.transport === 'stdio'
  const written = environment.fields.filter(({ value }) => value)
  const keptHeaders = Object.entries(server?.headers ?? {}).flatMap(([name, value]) =>
    headers.fields.flatMap((field) => (field.name === name ? [[name, field.isStored ? value : '']] : [])),
  )
  return {
    ...settings,
    name: nameToSave(draft, server, 'new-connector'),
    command: draft.command.trim(),
    args: splitArguments(args),
    ...(isProgram && { env: Object.fromEntries(written.map(({ name, value }) => [name, value])) }),
    url: draft.url.trim(),
    // A program is let in by what stands in its environment.
    authType: isProgram ? 'none' : draft.authType,
    headers: Object.fromEntries(keptHeaders),
    // Nobody writes the blank between "Bearer" and the key.
    apiKeyPrefix:
      draft.apiKeyPrefix === server?.apiKeyPrefix
        ? server.apiKeyPrefix
        : draft.apiKeyPrefix.replace(/\w$/, '$& '),
    oauthClientId: draft.oauthClientId.trim(),
    oauthScopes: oauthScopes.split(/[\s,]+/).filter(Boolean),
    oauthDiscoveryUrl: draft.oauthDiscoveryUrl.trim(),
    oauthAuthorizationUrl: draft.oauthAuthorizationUrl.trim(),
    oauthTokenUrl: draft.oauthTokenUrl.trim(),
  }
}
