import { expect, test } from 'vitest'
import { buildQueryString, mergeParamsToUrl } from './query.ts'

test('blank values are left out, lists give a pair for each element', () => {
  expect(buildQueryString({ tags: ['a', 'b'], text: ' ', page: 0, none: null }, '/x')).toBe(
    '/x?tags=a&tags=b&page=0',
  )
  expect(buildQueryString(null, '/x', 'fr')).toBe('/x?locale=fr')
  expect(buildQueryString({}, '/x')).toBe('/x')
})

test('overrides go before extra values, and both before the address’s own', () => {
  expect(mergeParamsToUrl('/p?a=1&a=2&b=3', { b: 4 }, { b: 5, c: 6 })).toBe('/p?a=1&a=2&b=4&c=6')
  expect(mergeParamsToUrl('/p', { q: 'a b&c=d' })).toBe('/p?q=a+b%26c%3Dd')
  expect(mergeParamsToUrl('/p?__proto__=1&constructor=2&ok=3', {})).toBe('/p?ok=3')
})
