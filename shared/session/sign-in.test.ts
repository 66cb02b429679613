import { expect, test } from 'vitest'
import { localCloudConfig } from '#shared/config'
import { type BuildMarks, getAuthClientType, getAuthRedirectUri } from './sign-in.ts'

const config = localCloudConfig('http://portal.test')

test.each<[BuildMarks, string, string]>([
  [{}, 'desktop', 'norvanta://authcallback'],
  [{ DESKTOP_ENVIRONMENT: 'true', WEB_ENVIRONMENT: 'true' }, 'desktop', 'norvanta://authcallback'],
  [{ WEB_ENVIRONMENT: 'true' }, 'desktop', 'http://portal.test/authcallback'],
  [{ ADMIN_ENVIRONMENT: 'true' }, 'admin', 'http://portal.test/'],
])('a build marked %j signs in as %s and returns to %s', (marks, clientType, redirectUri) => {
  expect(getAuthClientType(marks)).toBe(clientType)
  expect(getAuthRedirectUri(config, marks)).toBe(redirectUri)
})
