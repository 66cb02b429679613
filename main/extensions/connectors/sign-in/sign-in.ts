import { randomBytes } from 'node:crypto'
import {
  type AuthOptions,
  auth,
  discoverAuthorizationServerMetadata,
  extractWWWAuthenticateParams,
  type FetchLike,
  IssuerMismatchError,
  LATEST_PROTOCOL_VERSION,
  type OAuthClientProvider,
  type OAuthDiscoveryState,
  type OAuthTokens,
  type StoredOAuthClientInformation,
} from '@modelcontextprotocol/client'
import { limitedFetch } from '#main/mcp-client'
import { createLogger } from '#main/node'
import {
  getMcpOauthRedirectUri,
  type McpServerRegistration,
  normalizeMcpOauthLocalhostPort,
} from '#shared/extensions'
import { isWebAddress, timeLimit } from '#shared/lib'
import type { TokenSource } from '../tokens.ts'
import type { BrowserAnswers } from './browser-answers.ts'

const logger = createLogger('[mcpOauth]:')
const STEP_MS = 60_000

export interface SignInParts {
  readonly answers: BrowserAnswers
  readonly openInBrowser: (address: string) => Promise<unknown>
  /** The page of the cloud that hands the browser's answer on to this application. */
  readonly appCallback: string
}

interface SignInRequest {
  readonly server: McpServerRegistration
  readonly clientSecret?: string | undefined
  /** The token of the last sign-in: a server that now wants more says so to whoever brings it. */
  readonly lastToken?: string | undefined
}

interface SignInResult {
  readonly tokens: OAuthTokens
  readonly source: TokenSource
}

/** Asks a server without signing in: its refusal tells where to sign in, and for what. */
const askForRefusal = async (
  { url = '', transport }: McpServerRegistration,
  fetchFn: FetchLike,
  token?: string,
): Promise<Pick<AuthOptions, 'resourceMetadataUrl' | 'scope'>> => {
  const params = {
    protocolVersion: LATEST_PROTOCOL_VERSION,
    capabilities: {},
    clientInfo: { name: 'Norvanta', version: '1' },
  }
  const response = await fetchFn(url, {
    method: transport === 'sse' ? 'GET' : 'POST',
    headers: {
      Accept: 'application/json, text/event-stream',
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    ...(transport !== 'sse' && {
      body: JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'initialize', params }),
    }),
  })
  await response.body?.cancel()
  if (![401, 403].includes(response.status)) return {}
  const { resourceMetadataUrl, scope } = extractWWWAuthenticateParams(response)
  return { ...(resourceMetadataUrl && { resourceMetadataUrl }), ...(scope && { scope }) }
}

/** Where to sign in, as the person has set it; undefined when the server is to tell. */
const configuredPlace = async (
  { url = '', oauthDiscoveryUrl, oauthAuthorizationUrl, oauthTokenUrl }: McpServerRegistration,
  fetchFn: FetchLike,
): Promise<OAuthDiscoveryState | undefined> => {
  const resourceMetadata = { resource: url }
  if (oauthDiscoveryUrl) {
    // People copy the whole address of what describes the sign-in, too.
    const place = oauthDiscoveryUrl.replace(
      /\/\.well-known\/(?:oauth-authorization-server|openid-configuration)/,
      '',
    )
    const found = await discoverAuthorizationServerMetadata(place, { fetchFn })
    if (found) return { authorizationServerUrl: place, resourceMetadata, authorizationServerMetadata: found }
  }
  if (!oauthAuthorizationUrl || !oauthTokenUrl) return undefined
  const { origin } = new URL(oauthAuthorizationUrl)
  return {
    authorizationServerUrl: origin,
    resourceMetadata,
    authorizationServerMetadata: {
      issuer: `${origin}/`,
      authorization_endpoint: oauthAuthorizationUrl,
      token_endpoint: oauthTokenUrl,
      response_types_supported: ['code'],
      code_challenge_methods_supported: ['S256'],
      grant_types_supported: ['authorization_code', 'refresh_token'],
    },
  }
}

/** What a sign-in has found out so far. */
interface Notes {
  place?: OAuthDiscoveryState | undefined
  client?: StoredOAuthClientInformation
  /** Where the person signs in. */
  page?: URL
  tokens?: OAuthTokens
  resource?: string
}

/** Has the protocol's library write into these notes. */
const noteIn = (notes: Notes, state: string, redirectUrl: string): OAuthClientProvider => {
  let verifier = ''
  return {
    redirectUrl,
    clientMetadata: {
      client_name: 'Norvanta',
      redirect_uris: [redirectUrl],
      grant_types: ['authorization_code', 'refresh_token'],
      response_types: ['code'],
      token_endpoint_auth_method: 'none',
    },
    // What it reports could hold anything that was sent.
    sdkLogger: {},
    state: () => state,
    clientInformation: () => notes.client,
    saveClientInformation: (client) => {
      notes.client = client
    },
    tokens: () => undefined,
    saveTokens: (tokens) => {
      notes.tokens = tokens
    },
    codeVerifier: () => verifier,
    saveCodeVerifier: (given) => {
      verifier = given
    },
    discoveryState: () => notes.place,
    saveDiscoveryState: (place) => {
      notes.place = place
    },
    saveResourceUrl: (resource) => {
      notes.resource = String(resource)
    },
    redirectToAuthorization: (page) => {
      notes.page = page
    },
  }
}

/** Finds the page of the sign-in, and gives what the exchange of its code needs, too. */
const findPage = async (
  { server, lastToken }: SignInRequest,
  fetchFn: FetchLike,
  notes: Notes,
  provider: OAuthClientProvider,
): Promise<AuthOptions> => {
  const { url = '', oauthScopes = [] } = server
  notes.place = await configuredPlace(server, fetchFn)
  const options: AuthOptions = {
    serverUrl: url,
    fetchFn,
    ...(await askForRefusal(server, fetchFn)),
    ...(lastToken && (await askForRefusal(server, fetchFn, lastToken))),
    ...(oauthScopes.length > 0 && { scope: oauthScopes.join(' ') }),
  }
  try {
    await auth(provider, options)
  } catch (error) {
    // A server of the first protocol: nobody named its sign-in, and its own origin was guessed.
    const { received = '' } = error instanceof IssuerMismatchError ? error : {}
    const isGuessed = !options.resourceMetadataUrl && URL.canParse(received)
    if (!isGuessed || new URL(received).origin !== new URL(url).origin) throw error
    notes.place = undefined
    await auth(provider, { ...options, skipIssuerMetadataValidation: true })
  }
  return options
}

/** Has the person sign in to a server with their browser. The signal ends it at whatever step it is. */
export const runInteractiveOauth = async (
  request: SignInRequest,
  { answers, openInBrowser, appCallback }: SignInParts,
  signal: AbortSignal,
): Promise<SignInResult> => {
  const { oauthClientId, oauthRedirectType, oauthLocalhostPort } = request.server
  let limit = timeLimit(STEP_MS)
  const fetchFn: FetchLike = (address, init) =>
    limitedFetch(address, { ...init, signal: AbortSignal.any([signal, limit]) })
  /** Takes a step of several requests, which together have so much time. */
  const inTime = async <Result>(message: string, step: () => Promise<Result>): Promise<Result> => {
    limit = timeLimit(STEP_MS)
    try {
      return await step()
    } catch (error) {
      signal.throwIfAborted()
      throw limit.aborted ? new Error(message) : error
    }
  }

  const { clientSecret } = request
  const notes: Notes = oauthClientId
    ? { client: { client_id: oauthClientId, ...(clientSecret && { client_secret: clientSecret }) } }
    : {}
  const state = randomBytes(16).toString('hex')
  const redirectUrl = getMcpOauthRedirectUri(oauthRedirectType, oauthLocalhostPort, appCallback)
  const provider = noteIn(notes, state, redirectUrl)
  const options = await inTime('Timed out resolving the OAuth endpoints.', () =>
    findPage(request, fetchFn, notes, provider),
  )
  const address = notes.page?.href
  // The address comes from strangers, and the system would open any program with it.
  if (!address || !isWebAddress(address)) throw new Error('The server named no page on which to sign in.')

  const stopListening =
    oauthRedirectType === 'localhost'
      ? await answers.listen(normalizeMcpOauthLocalhostPort(oauthLocalhostPort))
      : null
  try {
    const { code, iss } = await answers.wait(state, signal, async () => {
      await openInBrowser(address)
      logger.info(`Opened browser for MCP authorization (redirect: ${redirectUrl}).`)
    })
    await inTime('Timed out exchanging the authorization code for tokens.', () =>
      auth(provider, { ...options, authorizationCode: code, ...(iss && { iss }) }),
    )
  } finally {
    await stopListening?.()
  }
  const { tokens, client, place, resource } = notes
  if (!tokens || !client || !place) throw new Error('The server gave no access.')
  const { authorizationServerUrl, authorizationServerMetadata: metadata } = place
  return {
    tokens,
    source: { authorizationServerUrl, client, ...(metadata && { metadata }), ...(resource && { resource }) },
  }
}
