/// <reference path="./font.d.ts" />
import archivo from '@fontsource-variable/archivo/files/archivo-latin-wght-normal.woff2?inline'
import { INVITATION_PATH, SHARED_PROFILE_PATH, signInPages } from '#shared/cloud'
import { APP_CALLBACK_PATH } from '#shared/config'
import type { Router } from '../http/index.ts'
import { type SignInPagesParts, Visit } from './visit.ts'
import { handOn, invited, shared, welcome } from './welcome.ts'

/** The pages on which people sign in or make an account, and the one that welcomes them. */
export const addSignInPages = (router: Router, parts: SignInPagesParts): void => {
  for (const page of ['signIn', 'signUp'] as const) {
    router.on('GET', signInPages[page], (request) => new Visit(page, request, parts).open())
    router.on('POST', signInPages[page], (request) => new Visit(page, request, parts).submit())
  }
  for (const path of ['/', '/support']) router.on('GET', path, welcome)
  router.add({ method: 'GET', path: SHARED_PROFILE_PATH }, ({ params: { shareCode = '' }, request }) =>
    shared(request, shareCode),
  )
  router.on('GET', INVITATION_PATH, invited)
  router.on('GET', APP_CALLBACK_PATH, handOn)
  const font = Buffer.from(archivo.slice(archivo.indexOf(',') + 1), 'base64')
  router.on('GET', '/assets/archivo.woff2', () => ({
    status: 200,
    headers: { 'Content-Type': 'font/woff2', 'Cache-Control': 'max-age=86400' },
    body: font,
  }))
}
