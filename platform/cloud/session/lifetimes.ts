const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

export const defaultLifetimes = {
  /** From the sign-in page to the exchange of its code. */
  codeMs: 2 * MINUTE,
  accessTokenMs: 30 * MINUTE,
  /** Without a renewal; each one starts it anew. */
  refreshTokenMs: 90 * DAY,
  /**
   * How long a renewed refresh token still works. An answer may get lost on the way, and the application
   * then tries again with the old token after 25 minutes.
   */
  renewalGraceMs: 60 * MINUTE,
  /** How long the sign-in page remembers who asked to be remembered. */
  rememberedMs: 90 * DAY,
} as const

export type Lifetimes = { readonly [Name in keyof typeof defaultLifetimes]: number }
