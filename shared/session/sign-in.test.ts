import { expect, test } from 'vitest'
import { getAppCallbackRedirectUri, localCloudConfig, publicConfigOf } from '#shared/config'
import {
  type BuildMarks,
  getAuthClientType,
  getAuthRedirectUri,
  getTavicorClientId,
  getTavicorClientSecret,
} from './sign-in.ts'

const config = {
  ...localCloudConfig('http://portal.test'),
  stagingPortalUrl: 'http://staging.test',
  developmentPortalUrl: 'http://development.test',
  clientId: 'desktop',
  clientSecret: 'secret of the desktop',
  webDevClientId: 'dev',
  webBetaClientId: 'beta',
  webClientSecret: 'secret of the web',
  adminClientId: 'admin',
  adminClientSecret: 'secret of administrators',
}

const web = (TAVICOR_ENVIRONMENT?: string) => ({ WEB_ENVIRONMENT: 'true', TAVICOR_ENVIRONMENT }) as BuildMarks

test.each<[marks: BuildMarks, id: string, secret: string, redirectUri: string]>([
  [{}, 'desktop', 'secret of the desktop', 'norvanta://authcallback'],
  [{ TAVICOR_ENVIRONMENT: 'beta' }, 'desktop', 'secret of the desktop', 'norvanta://authcallback'],
  [
    { ...web('dev'), DESKTOP_ENVIRONMENT: 'true' },
    'desktop',
    'secret of the desktop',
    'norvanta://authcallback',
  ],
  [web(), 'desktop', 'secret of the desktop', 'http://portal.test/authcallback'],
  [web('dev'), 'dev', 'secret of the web', 'http://localhost:3000/authcallback'],
  [web('beta'), 'beta', 'secret of the web', 'http://portal.test/authcallback'],
  [web('staging'), 'desktop', 'secret of the desktop', 'http://staging.test/authcallback'],
  [web('staging-local'), 'desktop', 'secret of the desktop', 'http://development.test/authcallback'],
  [{ ADMIN_ENVIRONMENT: 'true' }, 'admin', 'secret of administrators', 'http://portal.test/'],
])('a build marked %j signs in as %s with the %s and returns to %s', (marks, id, secret, redirectUri) => {
  expect(getTavicorClientId(config, marks)).toBe(id)
  expect(getTavicorClientSecret(config, marks)).toBe(secret)
  expect(getAuthClientType(marks)).toBe(id === 'admin' ? 'admin' : 'desktop')
  expect(getAuthRedirectUri(config, marks)).toBe(redirectUri)
})

test('windows get no secret', () => {
  expect(JSON.stringify(publicConfigOf(config))).not.toContain('secret')
})

test('other services send the person back by way of the cloud', () => {
  expect(getAppCallbackRedirectUri(config)).toBe('http://portal.test/app/open')
})
