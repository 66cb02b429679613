// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { fixAddress } from './fix-address.ts'

afterEach(() => vi.unstubAllGlobals())

const page = 'norvanta-app://app/'

test.each([
  ['?code=abc', '#/authcallback?code=abc'],
  ['?x=1#/settings', '#/settings?x=1'],
  ['?x=1', '#/?x=1'],
])('the page loads again when it was opened at %s', (address, mended) => {
  const replace = vi.fn()
  const { search, hash } = new URL(address, 'http://localhost')
  vi.stubGlobal('location', { href: page + address, search, hash, replace })
  expect(fixAddress()).toBe(true)
  expect(replace).toHaveBeenCalledExactlyOnceWith(page + mended)
})

test.each([
  ['/#/settings--section', '/#/settings'],
  ['/#/settings--section?x=1', '/#/settings'],
  ['/?x=1#/settings?y=2', '/?x=1#/settings?y=2'],
  ['/#/authcallback?code=ab--cd', '/#/authcallback?code=ab--cd'],
  ['/#/', '/#/'],
])('%s becomes %s where it stands', (address, mended) => {
  window.history.pushState(null, '', address)
  const entries = window.history.length
  expect(fixAddress()).toBe(false)
  expect(window.location.href).toBe(new URL(mended, window.location.origin).href)
  expect(window.history.length).toBe(entries)
})
