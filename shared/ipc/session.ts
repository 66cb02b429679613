/** The refresh token in clear, with the secret that the token request must carry beside it. */
export interface OpenedRefreshToken {
  readonly refreshToken: string
  readonly clientSecret: string
}

export interface SessionRequests {
  /** Encrypts a refresh token with the system's own encryption, for local storage and the stores. */
  'session-seal-refresh-token': (refreshToken: string) => string
  /** Opens what `session-seal-refresh-token` made; a token stored in clear comes back as it is. */
  'session-open-refresh-token': (sealed: string) => OpenedRefreshToken
}
