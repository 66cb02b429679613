import type { Session, WebContents } from 'electron'
import { expect, test } from 'vitest'
import { limitPermissions, mayHave } from './permissions.ts'

const own = 'norvanta-app://app/#/login'
const outside = 'https://id.example/signin'

test.each([
  ['media', own, undefined, true],
  ['media', outside, undefined, false],
  ['geolocation', 'norvanta-app://app.example/', undefined, false],
  ['fullscreen', outside, undefined, true],
  ['openExternal', outside, 'norvanta://authcallback?code=1', false],
  ['openExternal', outside, 'mailto:a@b.example', false],
  ['openExternal', own, 'mailto:a@b.example', true],
  ['openExternal', own, 'ms-settings:privacy', false],
  ['openExternal', own, undefined, false],
])('%s for %s with %s: %s', (permission, page, externalUrl, allowed) => {
  expect(mayHave(permission, page, externalUrl)).toBe(allowed)
})

test('a link to the application reaches it without the help of the system', () => {
  type Handler = NonNullable<Parameters<Session['setPermissionRequestHandler']>[0]>
  let handler: Handler | null = null
  const received: string[] = []
  const session: Parameters<typeof limitPermissions>[0] = {
    setPermissionRequestHandler: (wanted) => {
      handler = wanted
    },
    setPermissionCheckHandler: () => {},
  }
  limitPermissions(session, (link) => received.push(link))
  const answers: boolean[] = []
  const ask = (externalURL: string) =>
    (handler as Handler | null)?.({} as WebContents, 'openExternal', (isAllowed) => answers.push(isAllowed), {
      requestingUrl: outside,
      isMainFrame: true,
      externalURL,
    })
  ask('norvanta://authcallback?code=1')
  ask('mailto:a@b.example')
  expect([received, answers]).toEqual([['norvanta://authcallback?code=1'], [false, false]])
})
