import { isEqual, pick } from 'es-toolkit'
import {
  DEFAULT_MCP_OAUTH_LOCALHOST_PORT,
  type McpRegistrySettings,
  type McpServerCreateInput,
  type McpServerRegistration,
} from '#shared/extensions'

type Field = keyof McpRegistrySettings
type Settings = Partial<McpRegistrySettings>

/** Values that the editor writes where the registry gives none. */
const defaults: Settings = {
  authType: 'none',
  apiKeyHeaderName: 'Authorization',
  apiKeyPrefix: 'Bearer ',
  oauthRedirectType: 'appCallback',
  oauthLocalhostPort: DEFAULT_MCP_OAUTH_LOCALHOST_PORT,
}
/** Fields that say together where a server is. */
const places: readonly Field[] = ['transport', 'command', 'args', 'url']
const fields: readonly Field[] = [
  ...['description', 'authType', 'headers', 'apiKeyHeaderName', 'apiKeyPrefix'],
  ...['oauthClientId', 'oauthScopes', 'oauthDiscoveryUrl', 'oauthAuthorizationUrl', 'oauthTokenUrl'],
  ...['oauthRedirectType', 'oauthLocalhostPort'],
] as Field[]

/** The settings that a server has in common with its entry in the registry. */
export const registrySettingsOf = (
  server: McpServerCreateInput | McpServerRegistration,
): McpRegistrySettings => ({
  ...(pick(server, [...places, ...fields]) as McpRegistrySettings),
  description: server.description.trim(),
})

const isSame = (field: Field, one: Settings, other: Settings): boolean => {
  const plain = (settings: Settings) => {
    const value = settings[field] ?? defaults[field]
    const isEmpty = value === '' || (typeof value === 'object' && Object.keys(value).length === 0)
    return isEmpty && !(field in defaults) ? undefined : value
  }
  return isEqual(plain(one), plain(other))
}

/** The new arguments with the person's own words in them; null when nobody can tell where these belong. */
const mergeArguments = (mine: Settings, last: Settings, next: Settings): readonly string[] | null => {
  const [ours = [], former = [], theirs = []] = [mine.args, last.args, next.args]
  if (ours.length !== former.length || theirs.length !== former.length) return null
  return theirs.map((word, index) => (ours[index] === former[index] ? word : (ours[index] ?? word)))
}

/** Takes over a new version of a server, but nothing that the person has changed since the last one. */
export const withNewVersion = (
  mine: McpServerRegistration,
  next: McpRegistrySettings,
): McpServerRegistration => {
  const last: Settings = mine.registrySettings ?? mine
  /** Earlier versions of Norvanta noted no last one. What the registry doesn't name may be the person's own then. */
  const isNamed = (field: Field) => mine.registrySettings !== undefined || !isSame(field, next, {})
  const isUnchanged = (field: Field) => isSame(field, mine, last)
  const take = (taken: readonly Field[]) => Object.fromEntries(taken.map((field) => [field, next[field]]))
  const args = places.every((field) => field === 'args' || isUnchanged(field))
    ? mergeArguments(mine, last, next)
    : null
  // People fill in the headers that a server names.
  const filled = pick(mine.headers ?? {}, Object.keys(next.headers ?? {}))
  return {
    ...mine,
    ...take(fields.filter((field) => isUnchanged(field) && isNamed(field))),
    ...(isUnchanged('headers') && next.headers && { headers: { ...next.headers, ...filled } }),
    ...(places.every(isUnchanged) ? take(places) : args && { ...take(places), args }),
  }
}
