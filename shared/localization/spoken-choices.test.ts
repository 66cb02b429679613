import { expect, it } from 'vitest'
import { readSpokenChoice } from './index.ts'

it.each([
  ['2', 'en-us', 2],
  [' Two. ', 'en-GB', 2],
  ['too', null, 2],
  ['for', 'en-us', 4],
  ['drei', 'de-AT', 3],
  ['abbrechen', 'de', -1],
  ['null', 'de', null],
  ['じゅうし', 'ja', 14],
  ['两', 'zh-cn', 2],
  ['0', 'en-us', null],
  ['save', 'en-us', null],
  ['two files', 'en-us', null],
  ['', 'en-us', null],
])('"%s" in %s picks %s', (text, locale, choice) => {
  expect(readSpokenChoice(text, locale)).toBe(choice)
})
