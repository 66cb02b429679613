import { expect, test } from 'vitest'
import { normalizeDeepLinkRoute } from './route.ts'

test.each([
  ['norvanta://settings/general?tab=voice', '/settings/general?tab=voice'],
  ['norvanta:///settings/general?tab=voice', '/settings/general?tab=voice'],
  ['NORVANTA-BETA://Home', '/Home'],
  ['tavicor://authcallback?code=a%2Fb', '/authcallback?code=a%2Fb'],
  ['norvanta-develop://home#part', '/home#part'],
  ['norvanta-dev://home', '/home'],
  ['home', '/home'],
  ['norvanta://a/../b', '/b'],
  ['norvanta://a b', '/a%20b'],
])('%s leads to %s', (link, route) => {
  expect(normalizeDeepLinkRoute(link)).toBe(route)
})

test.each([
  'norvanta://',
  'norvanta://  ',
  'norvanta://///evil.example',
  'norvanta://https://evil.example',
  'norvanta://javascript:alert(1)',
  'norvanta:///\\evil.example/x',
  'norvanta://a/..//evil.example',
  'other://home',
])('%s is refused', (link) => {
  expect(normalizeDeepLinkRoute(link)).toBeNull()
})
