import { isWebAddress } from '#shared/lib'
import {
  DEFAULT_MCP_OAUTH_LOCALHOST_PORT,
  MAX_MCP_DESCRIPTION_LENGTH,
  MCP_OAUTH_REDIRECT_PATH,
  type McpOauthRedirectType,
  type McpServerRegistration,
} from './connectors.ts'
import { invalid, type ValidationResult } from './skill-names.ts'

export const validateMcpDescription = (text: string | null | undefined): ValidationResult => {
  const { length } = text?.trim() ?? ''
  if (length === 0)
    return invalid('A description is required so the assistant knows when to use this server.')
  return length > MAX_MCP_DESCRIPTION_LENGTH
    ? invalid(`Description must be ${MAX_MCP_DESCRIPTION_LENGTH} characters or fewer.`)
    : { valid: true }
}

/** Whether there is enough to reach a server. */
export const validateTransportConfig = ({
  transport,
  command,
  url,
}: Pick<McpServerRegistration, 'transport' | 'command' | 'url'>): ValidationResult => {
  if (transport === 'stdio')
    return command?.trim() ? { valid: true } : invalid('A command is required for a stdio (CLI) server.')
  const address = url?.trim()
  if (!address) return invalid('A URL is required for an HTTP or SSE server.')
  if (!URL.canParse(address)) return invalid('Enter a valid URL (including http:// or https://).')
  return /^https?:$/.test(new URL(address).protocol)
    ? { valid: true }
    : invalid('URL must use http:// or https://.')
}

export const validateMcpOauthLocalhostPort = (port: unknown): ValidationResult => {
  if (!Number.isInteger(port)) return invalid('Enter a port number.')
  const number = port as number
  return number < 1024 || number > 65_535 ? invalid('Use a port between 1024 and 65535.') : { valid: true }
}

export const normalizeMcpOauthLocalhostPort = (port: number | undefined): number =>
  port !== undefined && validateMcpOauthLocalhostPort(port).valid ? port : DEFAULT_MCP_OAUTH_LOCALHOST_PORT

/** Where the browser brings the answer of a sign-in. */
export const getMcpOauthRedirectUri = (
  redirectType: McpOauthRedirectType | undefined,
  port: number | undefined,
  appCallback: string,
): string =>
  redirectType === 'localhost'
    ? `http://localhost:${normalizeMcpOauthLocalhostPort(port)}/${MCP_OAUTH_REDIRECT_PATH}`
    : appCallback

/** Where a connector leads on the web. Some programs do nothing but lead to an address that they are given. */
export const connectorSites = ({
  url = '',
  args = [],
}: {
  readonly url?: string | undefined
  readonly args?: readonly string[] | undefined
}): readonly string[] => [url, ...args].filter(isWebAddress).map((address) => new URL(address).hostname)
