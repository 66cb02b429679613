import { createLogger } from '#main/node'
import { timeLimit } from '#shared/lib'
import type { ConnectorLibrary } from '../connector-library.ts'
import { readTokens, type StoredTokens, tokenEntry } from '../tokens.ts'

const logger = createLogger('[McpService]:')
/** A token that ends so soon may end on its way. */
const SOON_MS = 60_000
/** Time limit for renewing a token, as a run waits for it. */
const RENEWAL_MS = 30_000

/** Access to servers to which people have signed in. It is renewed when it ends, once for all who wait for it. */
export class ServerTokens {
  readonly #renewals = new Map<string, Promise<string>>()

  /** Null for somebody who hasn't signed in. `refused` is the token that the server doesn't take any more. */
  async get(library: ConnectorLibrary, id: string, refused?: string): Promise<string | null> {
    const stored = await library.read(id)
    const tokens = readTokens(stored?.secrets ?? {})
    if (!tokens) return null
    const { access_token: token, refresh_token: refresh, expiresAt = Number.POSITIVE_INFINITY } = tokens
    const isOver = token === refused || expiresAt - SOON_MS < Date.now()
    if (!isOver || !refresh) return token
    const key = JSON.stringify([library.userId, id])
    const renewal = this.#renewals.get(key) ?? this.#renew(library, id, refresh, tokens)
    this.#renewals.set(key, renewal)
    try {
      return await renewal
    } catch (error) {
      // What the server of the sign-in says may quote the token.
      logger.warn(`OAuth refresh failed for "${id}":`, (error as Error).name)
      return token
    } finally {
      this.#renewals.delete(key)
    }
  }

  async #renew(
    library: ConnectorLibrary,
    id: string,
    refreshToken: string,
    { access_token: old, source }: StoredTokens,
  ): Promise<string> {
    const [{ refreshAuthorization }, { limitedFetch }] = await Promise.all([
      import('@modelcontextprotocol/client'),
      import('#main/mcp-client'),
    ])
    const { authorizationServerUrl, metadata, client: clientInformation, resource } = source
    const signal = timeLimit(RENEWAL_MS)
    const renewed = await refreshAuthorization(authorizationServerUrl, {
      metadata,
      clientInformation,
      refreshToken,
      resource,
      fetchFn: (address, init) => limitedFetch(address, { ...init, signal }),
    })
    await library.changeSecrets(id, (entries) =>
      // The person may have signed out or in again meanwhile.
      readTokens(entries)?.access_token === old ? { ...entries, ...tokenEntry(renewed, source) } : entries,
    )
    return renewed.access_token
  }
}
