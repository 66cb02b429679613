import { z } from 'zod'
import type { TokenResponse } from '#shared/cloud'
import { createUUID } from '#shared/lib'
import type { Collection, Store } from '../store/index.ts'
import type { Lifetimes } from './lifetimes.ts'
import type { Signer } from './signer.ts'

const sessionSchema = z.object({
  id: z.string(),
  accountId: z.string(),
  clientId: z.string(),
  /** Number of renewals; the refresh token carries it, and only the newest one is fully valid. */
  generation: z.number(),
  renewedAt: z.number(),
})

type Session = z.infer<typeof sessionSchema>

interface SessionsParts {
  readonly signer: Signer
  readonly clock: () => number
  readonly lifetimes: Lifetimes
}

/** Who makes a call, and through which sign-in. */
export interface User {
  readonly accountId: string
  readonly sessionId: string
}

/** Who is signed in, and the tokens that prove it. */
export class Sessions {
  readonly #records: Collection<Session>
  readonly #parts: SessionsParts
  readonly #endListeners = new Set<(sessionId: string) => void>()

  private constructor(records: Collection<Session>, parts: SessionsParts) {
    this.#records = records
    this.#parts = parts
  }

  static async open(store: Store, parts: SessionsParts): Promise<Sessions> {
    return new Sessions(await store.collection('sessions', sessionSchema), parts)
  }

  /** Called with each session that has ended. */
  onEnd(listener: (sessionId: string) => void): void {
    this.#endListeners.add(listener)
  }

  async begin(accountId: string, clientId: string): Promise<TokenResponse> {
    const now = this.#parts.clock()
    const session: Session = { id: createUUID(), accountId, clientId, generation: 0, renewedAt: now }
    await this.#change((sessions) => {
      for (const other of sessions.values()) if (this.#isOver(other)) sessions.delete(other.id)
      sessions.set(session.id, session)
    })
    return this.#tokensOf(session)
  }

  /** New tokens for a refresh token, or nothing when its session is over. */
  async renew(refreshToken: string, clientId: string): Promise<TokenResponse | null> {
    const [id = '', generationText = '', signature = ''] = refreshToken.split('.')
    if (!this.#parts.signer.isSigned('refresh', `${id}.${generationText}`, signature)) return null
    const generation = Number(generationText)
    const current = this.#records.get(id)
    if (!current || current.clientId !== clientId || this.#isOver(current)) return null
    try {
      const renewed = await this.#change((sessions) => {
        const next = this.#afterRenewal(sessions.get(id), generation)
        if (next) sessions.set(id, next)
        else sessions.delete(id)
        return next
      })
      return renewed && this.#tokensOf(renewed)
    } catch (error) {
      // A full disk signs nobody out: the session goes on with the token it has.
      console.error('A renewed session could not be kept:', error)
      return this.#afterRenewal(current, generation) && this.#tokensOf(current)
    }
  }

  /** Whom an access token names, while it is valid and its session goes on. */
  userOf(accessToken: string): User | null {
    const claims = this.#parts.signer.readWebToken(accessToken)
    const session = this.#records.get(String(claims?.sid))
    if (!session || !(Number(claims?.exp) * 1000 > this.#parts.clock())) return null
    return { accountId: session.accountId, sessionId: session.id }
  }

  isOpen(sessionId: string): boolean {
    return this.#records.get(sessionId) !== undefined
  }

  /** Signs an account out everywhere, or everywhere but in the session that is kept. */
  async end(accountId: string, keptId?: string): Promise<void> {
    await this.#change((sessions) => {
      for (const session of sessions.values())
        if (session.accountId === accountId && session.id !== keptId) sessions.delete(session.id)
    })
  }

  async #change<Result>(edit: (sessions: Map<string, Session>) => Result): Promise<Result> {
    let ended: string[] = []
    const result = await this.#records.change((sessions) => {
      const before = [...sessions.keys()]
      const outcome = edit(sessions)
      ended = before.filter((id) => !sessions.has(id))
      return outcome
    })
    for (const id of ended) for (const listener of this.#endListeners) listener(id)
    return result
  }

  /** An old token that comes back late was copied by somebody: that ends the session for both. */
  #afterRenewal(session: Session | undefined, generation: number): Session | null {
    if (!session) return null
    const now = this.#parts.clock()
    // Whoever sets a clock back and then right again hasn't been away in between.
    const renewedAt = Math.max(now, session.renewedAt)
    if (generation === session.generation) return { ...session, generation: generation + 1, renewedAt }
    const isRepeated =
      generation === session.generation - 1 && now - session.renewedAt <= this.#parts.lifetimes.renewalGraceMs
    return isRepeated ? session : null
  }

  #isOver({ renewedAt }: Session): boolean {
    return this.#parts.clock() - renewedAt > this.#parts.lifetimes.refreshTokenMs
  }

  #tokensOf({ id, accountId, clientId, generation, renewedAt }: Session): TokenResponse {
    const { signer, clock, lifetimes } = this.#parts
    const now = clock()
    const expiresAt = now + lifetimes.accessTokenMs
    const refreshContent = `${id}.${generation}`
    return {
      access_token: signer.webToken({
        sub: accountId,
        sid: id,
        aud: clientId,
        iat: Math.floor(now / 1000),
        exp: Math.floor(expiresAt / 1000),
        // Two tokens of the same second still differ.
        jti: createUUID(),
      }),
      refresh_token: `${refreshContent}.${signer.sign('refresh', refreshContent)}`,
      access_token_expiration: new Date(expiresAt).toISOString(),
      refresh_token_expiration: new Date(renewedAt + lifetimes.refreshTokenMs).toISOString(),
    }
  }
}
