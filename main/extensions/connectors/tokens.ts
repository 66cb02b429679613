import type {
  AuthorizationServerMetadata,
  OAuthClientInformationMixed,
  OAuthTokens,
} from '@modelcontextprotocol/client'
import type { SecretEntries } from './secrets.ts'

/** Where a token came from, and where the next one is asked for: no server can name another place later. */
export interface TokenSource {
  readonly authorizationServerUrl: string
  readonly metadata?: AuthorizationServerMetadata
  readonly client: OAuthClientInformationMixed
  readonly resource?: string
}

/** A sign-in to a server, as its secrets keep it. */
export interface StoredTokens {
  readonly access_token: string
  readonly refresh_token?: string
  /** In milliseconds since 1970; without it the token has no known end. */
  readonly expiresAt?: number
  readonly source: TokenSource
}

/** The entry for a new token. Many an answer leaves out the token to renew it with, which then stays the same. */
export const tokenEntry = (
  { access_token, refresh_token, expires_in }: OAuthTokens,
  source: TokenSource,
): Pick<SecretEntries, 'oauthTokens'> => {
  const expiresAt = expires_in === undefined ? undefined : Date.now() + expires_in * 1000
  const tokens: StoredTokens = { access_token, refresh_token, expiresAt, source }
  return { oauthTokens: JSON.stringify(tokens) }
}

export const readTokens = ({ oauthTokens }: SecretEntries): StoredTokens | null => {
  try {
    return oauthTokens ? JSON.parse(oauthTokens) : null
  } catch {
    return null
  }
}
