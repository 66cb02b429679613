import { AccountClient, RestClient, signInPages, type TokenResponse } from '#shared/cloud'
import { localClient } from '#shared/config'
import { createUUID } from '#shared/lib'
import { CALLBACK, openedPage, rememberPage } from './opened-page.ts'
import { locale } from './texts.ts'

const TOKENS = 'tokens'
const STATE = 'sign-in-state'
const RENEW_EVERY_MS = 20 * 60_000

/** Who is signed in on this page. It lasts as long as the tab. */
export class Session {
  readonly rest: RestClient
  readonly account: AccountClient
  #tokens: TokenResponse | null = null

  constructor() {
    this.rest = new RestClient({
      baseUrl: location.origin,
      isOnline: () => navigator.onLine,
      readAccessToken: () => this.accessToken,
    })
    this.account = new AccountClient(this.rest)
  }

  get accessToken(): string {
    return this.#tokens?.access_token ?? ''
  }

  /** Finishes a sign-in that has just come back, or goes on with the one of this tab. */
  async resume(): Promise<'signed-in' | 'signed-out' | 'failed'> {
    const query = new URLSearchParams(location.search)
    const code = query.get('code')
    history.replaceState(null, '', openedPage)
    const kept = sessionStorage.getItem(TOKENS)
    if (code) {
      // An answer to a question that this tab never asked could sign in somebody else.
      if (query.get('state') !== sessionStorage.getItem(STATE)) return 'failed'
      const { data } = await this.account.getToken(localClient.clientId, code, redirectUri())
      this.#keep(data ?? null)
    } else if (kept) {
      this.#tokens = JSON.parse(kept)
      await this.#renew()
    }
    if (!this.#tokens) return code ? 'failed' : 'signed-out'
    setInterval(() => void this.renew(), RENEW_EVERY_MS)
    return 'signed-in'
  }

  /** A page whose sign-in has ended begins anew. */
  async renew(): Promise<void> {
    await this.#renew()
    if (!this.#tokens) this.signOut()
  }

  signIn(): void {
    const state = createUUID()
    sessionStorage.setItem(STATE, state)
    rememberPage()
    const { clientId } = localClient
    const query = new URLSearchParams({
      client_id: clientId,
      redirect_uri: redirectUri(),
      culture: locale,
      state,
    })
    location.assign(`${signInPages.signIn}?${query}`)
  }

  signOut(): void {
    sessionStorage.clear()
    location.reload()
  }

  async #renew(): Promise<void> {
    const { clientId, clientSecret } = localClient
    const answer = await this.account.refreshToken(clientId, clientSecret, this.#tokens?.refresh_token ?? '')
    if (answer.data) this.#keep(answer.data)
    // Only a refusal ends the session: a cloud that is away comes back.
    else if (answer.resultType === 'Invalid') this.#keep(null)
  }

  #keep(tokens: TokenResponse | null): void {
    this.#tokens = tokens
    if (tokens) sessionStorage.setItem(TOKENS, JSON.stringify(tokens))
    else sessionStorage.removeItem(TOKENS)
  }
}

const redirectUri = (): string => location.origin + CALLBACK
