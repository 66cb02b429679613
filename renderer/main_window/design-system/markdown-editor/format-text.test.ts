import { expect, test } from 'vitest'
import { formatText } from './format-text.ts'

test.each([
  ['heading', 'a\nb', [2, 2], 'a\n## b'],
  ['list', 'a\nb\nc', [0, 3], '1. a\n2. b\nc'],
  ['link', 'see it', [4, 6], 'see [it](https://)'],
  ['code', '', [0, 0], '``'],
] as const)('%s marks up %j', (format, text, [from, to], expected) => {
  expect(formatText(format, text, from, to).text).toBe(expected)
})
