import { expect, it } from 'vitest'
import { stripEncodedContent } from './index.ts'

const marker = '[embedded data omitted]'

it.each([
  ['a picture', `See data:image/svg+xml;base64,PHN2Zz4= here`, `See ${marker} here`],
  ['200 characters', `a ${'Ab1/'.repeat(50)}== b`, `a ${marker} b`],
  ['199 characters', 'A'.repeat(199), 'A'.repeat(199)],
  ['nothing', null, null],
])('takes encoded data out of a text: %s', (_, text, left) => {
  expect(stripEncodedContent(text)).toBe(left)
})
