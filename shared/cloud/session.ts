import { endpoint } from './rest/index.ts'

/** Answer to a sign-in or a renewal. */
export interface TokenResponse {
  /** A JSON Web Token; its payload names the user under `sub`. */
  access_token: string
  refresh_token: string
  /** A date text that `Date` reads. */
  access_token_expiration: string
  refresh_token_expiration: string
}

export interface AuthorizationCodeRequest {
  grant_type: 'authorization_code'
  client_id: string
  code: string
  redirect_uri: string
}

export interface RefreshTokenRequest {
  grant_type: 'refresh_token'
  client_id: string
  client_secret: string
  refresh_token: string
}

export const sessionEndpoints = {
  getToken: endpoint<AuthorizationCodeRequest, TokenResponse>('POST', '/api/token/authorize'),
  refreshToken: endpoint<RefreshTokenRequest, TokenResponse>('POST', '/api/token/refresh'),
}

/** Pages of the cloud that a person sees; their query is given by the sign-in links. */
export const signInPages = { signIn: '/signin', signUp: '/signup/v2' } as const
