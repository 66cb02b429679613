import { createHash } from 'node:crypto'
import type { Account, Accounts } from '../accounts/index.ts'
import type { Signer } from '../session/index.ts'

const COOKIE = 'norvanta_account'

interface RememberedParts {
  readonly accounts: Accounts
  readonly signer: Signer
  readonly clock: () => number
  readonly lifetimeMs: number
}

/**
 * The person whom this browser knows, kept in a cookie that nobody else can write. Every server of this
 * computer gets to see it, at whatever port, so it signs in only together with a secret that the browser
 * shows to pages of this cloud alone.
 */
export class Remembered {
  readonly #parts: RememberedParts

  constructor(parts: RememberedParts) {
    this.#parts = parts
  }

  /** Whom the cookie signs in, when the page sends the browser's secret with it. */
  accountFor(cookies: string | undefined, secret: string): Account | null {
    return valueIn(cookies)[2] === digestOf(secret) ? this.accountIn(cookies) : null
  }

  /** Whom the cookie names, to greet them. */
  accountIn(cookies: string | undefined): Account | null {
    const [id = '', expiresAt = '', digest = '', signature = ''] = valueIn(cookies)
    const account = this.#parts.accounts.get(id)
    if (!account || !(Number(expiresAt) > this.#parts.clock())) return null
    return this.#parts.signer.isSigned('remembered', contentOf(account, expiresAt, digest), signature)
      ? account
      : null
  }

  /** The cookie that remembers this account from now on, or without a secret the one that forgets. */
  cookieFor(account: Account, secret: string | null): string {
    const rules = 'Path=/; HttpOnly; SameSite=Lax'
    if (!secret) return `${COOKIE}=; Max-Age=0; ${rules}`
    const { clock, lifetimeMs, signer } = this.#parts
    const expiresAt = String(clock() + lifetimeMs)
    const digest = digestOf(secret)
    const signature = signer.sign('remembered', contentOf(account, expiresAt, digest))
    const maxAge = Math.floor(lifetimeMs / 1000)
    return `${COOKIE}=${account.id}.${expiresAt}.${digest}.${signature}; Max-Age=${maxAge}; ${rules}`
  }
}

/** The password is part of it: with a new one the browser has to ask again. */
const contentOf = ({ id, password }: Account, expiresAt: string, digest: string): string =>
  `${id}.${expiresAt}.${digest}.${password.hash}`

const digestOf = (secret: string): string => createHash('sha256').update(secret).digest('base64url')

const valueIn = (cookies = ''): string[] =>
  cookies
    .split('; ')
    .find((cookie) => cookie.startsWith(`${COOKIE}=`))
    ?.slice(COOKIE.length + 1)
    .split('.') ?? []
