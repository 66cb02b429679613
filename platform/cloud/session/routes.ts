import { timingSafeEqual } from 'node:crypto'
import { z } from 'zod'
import { sessionEndpoints } from '#shared/cloud'
import { localClient } from '#shared/config'
import { Refusal, type Router } from '../http/index.ts'
import type { Codes } from './codes.ts'
import type { Sessions } from './sessions.ts'

const codeRequest = z.object({
  grant_type: z.literal('authorization_code'),
  client_id: z.string(),
  code: z.string(),
  redirect_uri: z.string(),
})

const renewalRequest = z.object({
  grant_type: z.literal('refresh_token'),
  client_id: z.string(),
  client_secret: z.string(),
  refresh_token: z.string(),
})

export const addSessionRoutes = (router: Router, codes: Codes, sessions: Sessions): void => {
  router.answer(sessionEndpoints.getToken, codeRequest, async ({ client_id, code, redirect_uri }) => {
    const accountId = codes.redeem(code, client_id, redirect_uri)
    if (!accountId) throw new Refusal('This sign-in has expired. Please sign in again.')
    return sessions.begin(accountId, client_id)
  })

  router.answer(
    sessionEndpoints.refreshToken,
    renewalRequest,
    async ({ client_id, client_secret, refresh_token }) => {
      const isKnown = client_id === localClient.clientId && isSame(client_secret, localClient.clientSecret)
      const tokens = isKnown && (await sessions.renew(refresh_token, client_id))
      if (!tokens) throw new Refusal('Your session has ended. Please sign in again.')
      return tokens
    },
  )
}

const isSame = (given: string, expected: string): boolean => {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)]
  return a.length === b.length && timingSafeEqual(a, b)
}
