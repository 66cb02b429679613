import type { Account, Accounts } from '../accounts/index.ts'
import type { Signer } from '../session/index.ts'

const COOKIE = 'norvanta_account'

interface RememberedParts {
  readonly accounts: Accounts
  readonly signer: Signer
  readonly clock: () => number
  readonly lifetimeMs: number
}

/** The person whom this browser knows, kept in a cookie that nobody else can write. */
export class Remembered {
  readonly #parts: RememberedParts

  constructor(parts: RememberedParts) {
    this.#parts = parts
  }

  accountIn(cookies = ''): Account | null {
    const value = cookies
      .split('; ')
      .find((cookie) => cookie.startsWith(`${COOKIE}=`))
      ?.slice(COOKIE.length + 1)
    const [id = '', expiresAt = '', signature = ''] = value?.split('.') ?? []
    const account = this.#parts.accounts.get(id)
    if (!account || !(Number(expiresAt) > this.#parts.clock())) return null
    return this.#parts.signer.isSigned('remembered', contentOf(account, expiresAt), signature)
      ? account
      : null
  }

  /** The cookie that remembers this account from now on, or for none the one that forgets. */
  cookieFor(account: Account | null): string {
    const rules = 'Path=/; HttpOnly; SameSite=Lax'
    if (!account) return `${COOKIE}=; Max-Age=0; ${rules}`
    const { clock, lifetimeMs, signer } = this.#parts
    const expiresAt = String(clock() + lifetimeMs)
    const signature = signer.sign('remembered', contentOf(account, expiresAt))
    const maxAge = Math.floor(lifetimeMs / 1000)
    return `${COOKIE}=${account.id}.${expiresAt}.${signature}; Max-Age=${maxAge}; ${rules}`
  }
}

/** The password is part of it: with a new one the browser has to ask again. */
const contentOf = ({ id, password }: Account, expiresAt: string): string =>
  `${id}.${expiresAt}.${password.hash}`
