import { expect, test } from 'vitest'
import { mayHave } from './permissions.ts'

const own = 'norvanta-app://app/#/login'
const outside = 'https://id.example/signin'

test.each([
  ['media', own, undefined, true],
  ['media', outside, undefined, false],
  ['geolocation', 'norvanta-app://app.example/', undefined, false],
  ['fullscreen', outside, undefined, true],
  ['openExternal', outside, 'norvanta://authcallback?code=1', true],
  ['openExternal', own, 'tavicor://authcallback?code=1', true],
  ['openExternal', outside, 'mailto:a@b.example', false],
  ['openExternal', own, 'mailto:a@b.example', true],
  ['openExternal', own, 'ms-settings:privacy', false],
  ['openExternal', own, undefined, false],
])('%s for %s with %s: %s', (permission, page, externalUrl, allowed) => {
  expect(mayHave(permission, page, externalUrl)).toBe(allowed)
})
