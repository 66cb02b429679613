import { pick } from 'es-toolkit'
import { registryLimits } from '#shared/cloud'
import { MAX_SKILL_NAME_LENGTH, validateSkillName } from '#shared/extensions'
import { isRecord } from '#shared/lib'
import type { Details } from './records.ts'
import type { RefusalReason } from './refusals.ts'

/** Of a connector's sign-in only these are for others: whatever else comes could be secret. */
const authFields = [
  'apiKeyHeaderName',
  'apiKeyPrefix',
  'oauthClientId',
  'oauthScopes',
  'oauthDiscoveryUrl',
  'oauthAuthorizationUrl',
  'oauthTokenUrl',
  'oauthRedirectType',
  'oauthLocalhostPort',
  'headerNames',
]

const MAX_CONNECTION_LENGTH = 10_000

const hasScheme = (text: string, ...schemes: readonly string[]): boolean => {
  if (!URL.canParse(text)) return false
  const { protocol, username, password } = new URL(text)
  return schemes.includes(protocol) && !username && !password
}

/** A picture of a page that people look at: an address, or the picture itself. */
const isIcon = (text: string | null | undefined): boolean =>
  !text || hasScheme(text, 'https:') || /^data:image\/[\w.+-]+[;,]/.test(text)

/** Why an entry can't be kept like this; null when it can. */
export const problemOf = (details: Details): RefusalReason | null => {
  const { name, displayName, shortDescription, description, iconUrl, darkModeIconUrl, categories } = details
  const connection = [
    details.command,
    details.serverUrl,
    details.authConfigJson,
    ...(details.commandArgs ?? []),
  ]
  const isTooLong =
    name.length > MAX_SKILL_NAME_LENGTH ||
    displayName.length > registryLimits.displayName ||
    shortDescription.length > registryLimits.shortDescription ||
    description.length > registryLimits.description ||
    [iconUrl, darkModeIconUrl].some((icon) => (icon?.length ?? 0) > registryLimits.iconUrl) ||
    categories.length > registryLimits.categories ||
    categories.some((category) => category.length > registryLimits.category) ||
    connection.join('').length > MAX_CONNECTION_LENGTH
  if (isTooLong) return 'tooLong'
  if (!validateSkillName(name).valid) return 'name'
  if (![iconUrl, darkModeIconUrl].every(isIcon)) return 'icon'
  const { transportType, command, serverUrl } = details
  if (transportType === 'Stdio' && !command?.trim()) return 'connection'
  const isRemote = transportType === 'Http' || transportType === 'Sse'
  return isRemote && !hasScheme(serverUrl ?? '', 'http:', 'https:') ? 'connection' : null
}

const publicAuthConfig = (json: string): string | undefined => {
  try {
    const config: unknown = JSON.parse(json)
    return isRecord(config) ? JSON.stringify(pick(config, authFields)) : undefined
  } catch {
    return undefined
  }
}

/** The same with what no entry may have left out. */
export const tidied = (details: Details): Details => ({
  ...details,
  categories: [...new Set(details.categories.map((category) => category.trim()).filter(Boolean))],
  authConfigJson: details.authConfigJson && publicAuthConfig(details.authConfigJson),
})
