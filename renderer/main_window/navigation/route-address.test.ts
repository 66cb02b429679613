// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { getSearchParams } from './index.ts'

test.each([
  ['/#/overlay/devices/7/panel?noToolbar=true', '?noToolbar=true'],
  ['/?code=abc#/', '?code=abc'],
  ['/?code=abc#/settings', '?code=abc'],
  ['/index.html?a=1#/?b', '?b'],
  ['/#/settings', ''],
])('the query of %s is "%s"', (address, query) => {
  window.history.replaceState(null, '', address)
  expect(getSearchParams()).toBe(query)
})
