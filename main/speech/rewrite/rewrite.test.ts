import { expect, test } from 'vitest'
import { countWords } from './words.ts'

test.each([
  [' Well, it’s 3 o’clock.\n', 4],
  ['今日は会議があります', 6],
  [' … ', 0],
])('words are counted in every script: %j', (text, words) => expect(countWords(text)).toBe(words))
