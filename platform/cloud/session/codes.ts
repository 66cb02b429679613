import { randomBytes } from 'node:crypto'

/** Whom a code signs in, and who may exchange it. */
export interface Grant {
  readonly accountId: string
  readonly clientId: string
  readonly redirectUri: string
}

/** Codes that the sign-in page gives to the application; each works once, and only for a moment. */
export class Codes {
  readonly #grants = new Map<string, Grant & { readonly expiresAt: number }>()
  readonly #clock: () => number
  readonly #lifetimeMs: number

  constructor(clock: () => number, lifetimeMs: number) {
    this.#clock = clock
    this.#lifetimeMs = lifetimeMs
  }

  issue(grant: Grant): string {
    const now = this.#clock()
    for (const [code, { expiresAt }] of this.#grants) if (expiresAt <= now) this.#grants.delete(code)
    const code = randomBytes(32).toString('base64url')
    this.#grants.set(code, { ...grant, expiresAt: now + this.#lifetimeMs })
    return code
  }

  /** The account that the code stands for, when the client and the address are those it was made for. */
  redeem(code: string, clientId: string, redirectUri: string): string | null {
    const grant = this.#grants.get(code)
    this.#grants.delete(code)
    if (!grant || grant.expiresAt <= this.#clock()) return null
    return grant.clientId === clientId && grant.redirectUri === redirectUri ? grant.accountId : null
  }
}
