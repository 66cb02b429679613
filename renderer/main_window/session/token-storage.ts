import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import type { TokenResponse } from '#shared/cloud'
import type { KeptTokens } from '#shared/ipc'
import {
  TAVICOR_ACCESS_EXPIRATION,
  TAVICOR_ACCESS_TOKEN_STORE,
  TAVICOR_REFRESH_TOKEN_STORE,
} from '#shared/session'
import { clearAllButLanguages } from './visitor-languages.ts'
import { emptyLocalStorage } from './visitor-senses.ts'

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
  const kept = { refreshToken: sealedRefreshToken, expiration: tokens.access_token_expiration }
  store(kept)
  sendFromRenderer('session-keep-tokens', kept)
}

const store = ({ refreshToken, expiration }: KeptTokens) => {
  localStorage.setItem(TAVICOR_REFRESH_TOKEN_STORE, refreshToken)
  localStorage.setItem(TAVICOR_ACCESS_EXPIRATION, expiration)
}

/**
 * Has the main process bring back what the browser has lost, as it may after the disk was full, or when Norvanta was
 * killed right after a sign-in or a sign-out.
 */
export const restoreTokens = async (): Promise<void> => {
  const kept = await invokeFromRenderer('session-kept-tokens').catch((error: unknown) => {
    console.error('Whether somebody is signed in could not be asked:', error)
  })
  const stored = readTokens()
  if (!kept || (kept === 'ended' && !stored)) return
  if (kept !== 'ended' && stored && !(Date.parse(kept.expiration) > Date.parse(stored.expiration ?? '')))
    return
  // All of it may be another person's.
  if (stored) emptyLocalStorage()
  if (kept !== 'ended') store(kept)
}

export const clearWebStorage = (): void => {
  clearAllButLanguages()
  sendFromRenderer('session-keep-tokens', null)
}
