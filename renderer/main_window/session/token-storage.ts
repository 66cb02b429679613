import type { TokenResponse } from '#shared/cloud'
import {
  TAVICOR_ACCESS_EXPIRATION,
  TAVICOR_ACCESS_TOKEN_STORE,
  TAVICOR_REFRESH_TOKEN_STORE,
} from '#shared/session'

/** The tokens as this window keeps them: the refresh token only ever as the main process sealed it. */
export interface StoredTokens {
  accessToken: string | null
  refreshToken: string
  expiration: string | null
}

/** Its presence means that somebody is signed in on this computer. */
export const storedRefreshToken = (): string | null => localStorage.getItem(TAVICOR_REFRESH_TOKEN_STORE)

export const readTokens = (): StoredTokens | null => {
  const refreshToken = storedRefreshToken()
  return refreshToken === null
    ? null
    : {
        accessToken: sessionStorage.getItem(TAVICOR_ACCESS_TOKEN_STORE),
        refreshToken,
        expiration: localStorage.getItem(TAVICOR_ACCESS_EXPIRATION),
      }
}

export const writeTokens = (tokens: TokenResponse, sealedRefreshToken: string): void => {
  sessionStorage.setItem(TAVICOR_ACCESS_TOKEN_STORE, tokens.access_token)
  localStorage.setItem(TAVICOR_REFRESH_TOKEN_STORE, sealedRefreshToken)
  localStorage.setItem(TAVICOR_ACCESS_EXPIRATION, tokens.access_token_expiration)
}

export const clearWebStorage = (): void => {
  sessionStorage.clear()
  localStorage.clear()
}
